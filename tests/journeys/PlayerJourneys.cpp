/*
 * Plays the first minutes of a new player, from the intro to the created role, and the settings of
 * a grown one. The intro is stepped along its own timeline and then left by its end, by skipping
 * or by a logout. Names and codes are typed into the native text field, and what the field keeps
 * is checked before it is sent. Changes on the card are checked in the model and in the other
 * places on screen that show them.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/SoundManager.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "platform/native/TextInput.h"
#include "tests/journeys/Glances.h"
#include "tests/journeys/Journey.h"

namespace {

constexpr int kNameTaken = 20629, kNoName = 20302, kArenaLocked = 20781;

class NewPlayerJourney : public Journey {
protected:
    static TextInput& field() { return *TextInput::shown().at(0); }
};

class CardJourney : public Journey {
protected:
    // Visits every node and adds one for each whose text is exactly the given one; longer texts
    // that merely contain it do not count.
    int timesShown(const String& text) const
    {
        int count = 0;
        app.walk([&](Node& node) { count += node.shownText() == text; });
        return count;
    }
};

}

TEST_F(NewPlayerJourney, theIntroTellsItsStoryAndEndsByItself)
{
    startIntro();
    double now = 0;
    for (const double moment : { 3.5, 6.5, 9.0, 13.2, 19.0, 21.2, 24.2 }) {
        // The moments are seconds since the start, while run takes a span. exchange stores the new
        // moment and returns the last one, so the runs are 3.5, 3.0, 2.5 and so on.
        app.run(moment - std::exchange(now, moment));
        see("intro");
    }
    // At 26.3 seconds the intro is still open; 0.8 seconds later it must have closed and led on to
    // the name.
    app.run(26.3 - now);
    EXPECT_TRUE(isOpen("PanelMoive"));
    app.run(0.8);
    EXPECT_FALSE(isOpen("PanelMoive"));
    EXPECT_TRUE(isOpen("PanelSelectName"));
}

TEST_F(NewPlayerJourney, skipsTheIntroAndCreatesARole)
{
    startIntro();
    EXPECT_TRUE(app.tapName("skip")) << "At any moment.";
    EXPECT_EQ(LocalStore::getString(LocalStore::ZONE, false), userModel().zone);
    EXPECT_FALSE(app.tapName("sex0")) << "Before the scene shows.";
    app.run(1.5);
    see("choice");
    tapName("sex0");
    see("name");
    EXPECT_FALSE(field().text().empty());

    field().setText("");
    tap(kConfirm);
    EXPECT_TRUE(app.findText(text(kNoName)));
    see("empty");
    // The exclamation mark and the space are dropped, and the remaining nine characters are cut to
    // eight, which loses the last one.
    write(0, "提灯!的 A1小姑娘呀");
    EXPECT_EQ(field().text(), "提灯的A1小姑娘");
    // A name already taken must leave the field open, so that confirming again sends a new
    // request, which succeeds.
    server.refuse("user.init_user", { kNameTaken });
    tap(kConfirm);
    ASSERT_TRUE(waitFor(kNameTaken));
    app.run(0.5);
    tap(kConfirm);
    EXPECT_TRUE(field().visible());
    tap(kConfirm);

    ASSERT_TRUE(app.runUntil([] { return !userModel().leader.empty(); }));
    EXPECT_EQ(userModel().leader, "A910");
    EXPECT_EQ(userModel().name, "提灯的A1小姑娘");
    EXPECT_TRUE(TextInput::shown().empty());
    EXPECT_FALSE(isOpen("PanelSelectName"));
}

TEST_F(NewPlayerJourney, aLogoutDuringTheIntroLeavesNothingOfIt)
{
    startIntro();
    app.run(2);
    app.pressKey(KeyCode::Backquote);
    // Time runs on after the logout to show that nothing left over from the intro opens a panel
    // later.
    app.run(3);
    EXPECT_FALSE(isOpen("PanelMoive"));
    EXPECT_FALSE(isOpen("PanelSelectName"));
}

TEST_F(CardJourney, changesNamePortraitAndBorder)
{
    startGrown();
    open("PanelSetting");
    see("card");
    const int coins = userModel().coin;
    for (const char* name : { "新名字", "再改一次" }) {
        tapName("changeUsrBtn");
        see("rename");
        write(0, name);
        tap(kConfirm);
        tap(kConfirm);
        app.run(0.5);
        EXPECT_EQ(userModel().name, name);
        EXPECT_EQ(timesShown(name), 3) << "On the card, in the top bar and over the figure.";
    }
    EXPECT_EQ(userModel().coin, coins - 100) << "The first one is free.";

    tapName("changeHeadBtn");
    app.run(0.6);
    see("portraits");
    // Reads the figure in the city anew at each call, so the same check serves before and after
    // the portrait changes.
    const auto figure = [this] { return app.findAll<RoleScene>().at(0)->avatar().data()["res"].toText(); };
    EXPECT_NE(figure(), "A002");
    tapName("A002");
    EXPECT_EQ(userModel().getPortraitId(), "A002");
    EXPECT_EQ(figure(), "A002");
    EXPECT_EQ(countPictures(app, "PanelTop", "A002"), 1);
    tapName("changeBorderBtn");
    app.run(0.6);
    see("borders");
    // The arena border is still locked and must answer with a message; the next one can be chosen
    // and becomes the player's border.
    tapName("pvp");
    EXPECT_TRUE(app.findText(text(kArenaLocked)));
    tapName("vip");
    EXPECT_EQ(userModel().getBorder(), "ui_bg_head_0002");
    app.run(2);
    see("changed");
}

TEST_F(CardJourney, switchesTheSoundRedeemsACodeAndLeaves)
{
    startGrown();
    open("PanelSetting");
    tapName("settingBtn");
    tapName("sound");
    EXPECT_FALSE(SoundManager::instance().isSound());
    see("settings");
    tapName("sound");
    // Music is on at the start, so the first tap switches it off and the second on again, each
    // time with a matching message.
    for (const bool isOn : { false, true }) {
        tapName("music");
        EXPECT_EQ(SoundManager::instance().isMusic(), isOn);
        EXPECT_TRUE(app.findText(text(20294) + " " + text(isOn ? 20296 : 20297)));
    }

    tapName("number");
    // The code is typed with a space in front and must be accepted all the same.
    write(0, " LANTERN");
    see("code");
    const int coins = userModel().coin;
    tap(kConfirm);
    app.run(0.5);
    EXPECT_EQ(userModel().coin, coins + 200);
    EXPECT_TRUE(isOpen("PanelReward"));
    see("redeemed");
    tap(kConfirm);

    closePanel("PanelSysSetting");
    tapName("exitBtn");
    tap(kConfirm);
    EXPECT_TRUE(app.runUntil([this] { return !isInCity(); }));
}
