/*
 * Takes the game from launch to the city in three ways: as a new player who registers, with
 * is_test switched on, and through an update that fails twice before it succeeds. Each test
 * prepares its server, settings and player first and calls start() after that. From there on it
 * waits for a text or screen before it taps, since pages load over several frames.
 */
#include "game/manager/EffectManager.h"
#include "game/view/control/C_CheckBox.h"
#include "platform/app/Log.h"
#include "platform/file/WholeFile.h"
#include "tests/journeys/Journey.h"

using testing::HasSubstr;
using testing::Not;

namespace {

class JourneyStart : public Journey { };

constexpr int kAgreement = 20231, kNotice = 20785;
constexpr int kRegister = 20018, kConfirmAccount = 20020, kRegistered = 20012;

}

TEST_F(JourneyStart, aNewPlayerRegistersAndStandsInTheCity)
{
    start();
    app.run(0.3);
    see("logo");
    ASSERT_TRUE(app.runUntil([this] { return app.findName("tip"); }));
    app.run(0.2);
    see("loading");
    loadPage();
    EXPECT_TRUE(app.findText(text(kAgreement)));
    // The agreement has to be ticked before it is confirmed; the tap goes to the first child of
    // the check box.
    tap(*app.findAll<C_CheckBox>().at(0)->childAt(0));
    see("agreement");
    tap(kConfirm);
    loadPage();
    EXPECT_TRUE(app.findText(text(kNotice)));
    see("notice");
    tap(kConfirm);

    ASSERT_TRUE(waitFor(kRegister));
    app.run(1);
    see("account");
    tap(kRegister);
    write(0, kAccount);
    write(1, kPassword);
    see("registration");
    tap(kConfirmAccount);
    ASSERT_TRUE(waitFor(kRegistered));
    see("registered");
    tap(kConfirm);
    EXPECT_TRUE(isAtLogin());
    app.run(2);
    see("login");
    app.tap({ 320, usualHeight() - 225 }); // The bar with the zone.
    app.run(1);
    see("zones");
    tap("11区   长明");
    EXPECT_TRUE(isAtLogin());

    // The role has to exist before the game is entered, and in the zone that was just picked.
    giveRole("1-11");
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));
    app.run(1);
    see("city");
    EXPECT_EQ(layers(), "quad container panel tutorial effects comments");

    app.pressKey(KeyCode::Backquote);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    app.run(1);
    see("logout");
    EXPECT_FALSE(isInCity());
    // Checked last, so that the log covers registration, login and logout alike.
    EXPECT_THAT(String(LogCapture::text()), Not(HasSubstr(kPassword)));
}

TEST_F(JourneyStart, aTestBuildAsksForNoUpdateAndReachesTheCity)
{
    // The server does hold an update here, so a launch that asked for one would meet it.
    const auto folder = folders.path() / "update";
    ASSERT_TRUE(writeWholeFile(folder / "assets/config/config.xml", bytesOf("<data/>")));
    server.publish(folder);
    changeSetting("is_test=\"0\"", "is_test=\"1\"");
    beKnown();
    start({ .asksForUpdates = false });
    loadPage();
    tap(kConfirm);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    giveRole();
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isOpen("PanelCenter"); }));
    app.run(1);
    see("city");
    app.pressKey(KeyCode::F1);
    EXPECT_TRUE(EffectManager::instance().getTest()) << "Only test builds have the console.";
}

TEST_F(JourneyStart, anUpdateSurvivesADamagedFileAndACutLine)
{
    const auto folder = folders.path() / "update", settings = folder / "assets/config/config.xml",
               words = folder / "assets/config/filterword.json";
    const auto shipped = [this](const char* name) {
        return readWholeFile(folders.path() / "app/assets/config" / name).value();
    };
    const String before = "英雄打人和挨打都会攒怒气，攒满了就能放出绝技。",
                 after = "新桥通了，今晚去看灯吧。";
    // One tip is exchanged in the shipped settings, which must contain the old wording. The new
    // one can only show at the end if the updated file is really used.
    String changed(textOf(shipped("config.xml")));
    changed.replace(changed.find(before), before.size(), after);
    ASSERT_TRUE(writeWholeFile(settings, bytesOf(changed)));
    ASSERT_TRUE(writeWholeFile(words, shipped("filterword.json")));
    server.publish(folder);
    beKnown();
    start();
    ASSERT_TRUE(waitFor("确定"));
    see("offer");

    // Swapped after the publish and the offer, so that what arrives is no longer what was
    // announced.
    ASSERT_TRUE(writeWholeFile(settings, bytesOf("<data/>")));
    tap("确定");
    ASSERT_TRUE(waitFor("重试"));
    see("damaged");
    ASSERT_TRUE(writeWholeFile(settings, bytesOf(changed)));
    // The settings are whole again, but now the second file breaks off. That makes two failures
    // and two taps on retry, and the third attempt goes through.
    server.http().expect({ .fault = Fault::Cut, .at = "/content/assets/config/filterword.json" });
    tap("重试");
    ASSERT_TRUE(waitFor("重试"));
    tap("重试");
    ASSERT_TRUE(waitFor("游戏更新完成"));
    see("done");
    EXPECT_TRUE(app.tapText("确定"));
    EXPECT_TRUE(waitFor(after)); // The tip under the bar, while the game loads.
}
