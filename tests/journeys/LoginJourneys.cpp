/*
 * Takes a player through the login when something goes wrong on the way: refusals, lost answers,
 * logouts at bad moments, restarts, a new day and pages that do not load. The tests bring the app
 * to the login screen, tell the test server what to spoil, and tap on as a player would until the
 * city or another expected screen stands. A fault has to be set before the tap that sends the
 * request. Many tests end with a login that works, to show that nothing stays broken.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/control/C_CheckBox.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Clock.h"
#include "platform/app/Log.h"
#include "platform/file/Assets.h"
#include "platform/native/WebView.h"
#include "tests/journeys/Journey.h"

namespace {

// Numbers of texts. tap() and waitFor() take them in place of the words on the screen.
constexpr int kLost = 20339, kNoLine = 10223;
constexpr int kChangeAccount = 20011, kQuickStart = 20329, kRegistered = 20012, kLogIn = 20017,
              kLoggedIn = 20013, kOwnRoles = 20669;
constexpr double kPatienceSeconds = 20; // Of the shipped settings.

class JourneyLogin : public Journey { };

}

TEST_F(JourneyLogin, aRefusalLeavesThePlayerAtTheLoginScreen)
{
    startToLogin();
    giveRole();
    // The refusal holds for one request only, so the second tap on the same button gets through.
    server.refuse("user.login", { 10000, "灯城正在添油，稍后再来。" });
    tap(kEnterText);
    ASSERT_TRUE(waitFor("灯城正在添油，稍后再来。"));
    see("refused");
    tap(kConfirm);
    EXPECT_FALSE(isInCity());
    tap(kEnterText);
    EXPECT_TRUE(app.runUntil([this] { return isInCity(); }));
}

TEST_F(JourneyLogin, aLostAnswerIsAskedForAgain)
{
    startToLogin();
    giveRole();
    // The server receives the request but keeps its answer until releaseAnswers(), which to the
    // game looks like a lost line.
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.login" });
    tap(kEnterText);
    see("waiting");
    // Two seconds more than the game waits, 22 in all, so that it has given up for certain.
    app.run(kPatienceSeconds + 2);
    ASSERT_TRUE(waitFor(kLost));
    see("lost");
    tap(kConfirm);
    ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));

    const auto sent = server.received("user.login");
    ASSERT_EQ(sent.size(), 2U);
    // The repeated request carries the same actionid as the first, which marks it as the same
    // action and not as a second login.
    EXPECT_EQ(sent[0]["actionid"], sent[1]["actionid"]);
    server.http().releaseAnswers(); // Too late to do anything.
    app.run(1);
    EXPECT_TRUE(isInCity());
}

TEST_F(JourneyLogin, aLogoutWhileTheGameLoadsLeadsToOneLoginScreen)
{
    beKnown();
    start();
    ASSERT_TRUE(app.runUntil([this] { return app.findName("tip"); }));
    app.pressKey(KeyCode::Backquote); // Nothing listens yet.
    // Holding the answer back makes sure that the logout falls between the question and its
    // answer. The answer then reaches a game that has already been left.
    server.http().expect({ .fault = Fault::HoldBack, .at = "sys.get_config" });
    ASSERT_TRUE(app.runUntil([this] { return !server.received("sys.get_config").empty(); }));
    app.pressKey(KeyCode::Backquote);
    server.http().releaseAnswers();
    loadPage();
    tap(kConfirm);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));

    giveRole();
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.login" });
    tap(kEnterText);
    // The same once more, now with the login itself on its way. Its late answer must not carry the
    // player into the city.
    app.pressKey(KeyCode::Backquote);
    server.http().releaseAnswers();
    app.run(2);
    see("again");
    EXPECT_TRUE(isAtLogin());
    EXPECT_FALSE(isInCity());
    tap(kEnterText);
    EXPECT_TRUE(app.runUntil([this] { return isInCity(); }));
}

TEST_F(JourneyLogin, afterALogoutARestartedServerTakesANewPlayer)
{
    startToCity();
    restartServer(); // It no longer knows who was logged in.
    app.pressKey(KeyCode::Backquote);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    app.run(1);
    // The old account is of no use to the restarted server, so a new one is made by quick start. A
    // player without a role lands in PanelMoive instead of the city.
    tap(kChangeAccount);
    tap(kQuickStart);
    ASSERT_TRUE(waitFor(kRegistered));
    see("registered");
    tap(kConfirm);
    tap(kEnterText);
    EXPECT_TRUE(app.runUntil([this] { return isOpen("PanelMoive"); }));
    EXPECT_THAT(String(LogCapture::text()), testing::Not(testing::HasSubstr("refused: ")));
}

TEST_F(JourneyLogin, anAccountOfThisComputerComesBackToItsRole)
{
    // Returns the zone and the name with a space between them. A player without a role has no name
    // yet, so the result is then "1-12 " with the space at its end.
    const auto enter = [this] {
        tap(kEnterText);
        EXPECT_TRUE(app.runUntil([this] { return isInCity() || isOpen("PanelMoive"); }));
        app.run(1);
        return userModel().zone + " " + userModel().name;
    };
    const auto leave = [this] {
        app.pressKey(KeyCode::Backquote);
        ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
        app.run(1);
    };
    const auto chooseZone = [this](const String& group, const String& row) {
        // Measured from the lower edge, so that it fits screens of different heights: 960 gives
        // 735.
        app.tap({ 320, usualHeight() - 225 }); // The bar with the zone.
        app.run(1);
        tap(group);
        see("zones");
        tap(row);
    };
    const auto confirm = [this](int notice) {
        ASSERT_TRUE(waitFor(notice));
        app.run(0.5);
        tap(kConfirm);
    };
    startToLogin();
    giveRole("1-11");
    tap(kChangeAccount);
    tap(kLogIn);
    confirm(kLoggedIn);
    chooseZone(text(kOwnRoles), "阿灯");
    EXPECT_EQ(enter(), "1-11 阿灯");
    leave();

    // The first account has no role in this zone. The look around must not change what it owns in
    // 1-11, which the last part checks.
    chooseZone("11 - 20区", "12区   望舒"); // Only to have a look.
    EXPECT_EQ(enter(), "1-12 ");
    leave();
    tap(kChangeAccount);
    tap(kQuickStart);
    confirm(kRegistered);
    // No zone was chosen for the new account: it stays in the one that was used last.
    EXPECT_EQ(enter(), "1-12 ");
    leave();

    // Goes back to the first account by way of the list, and its role has to be there still.
    tap(kChangeAccount);
    tap("More");
    tap(kAccount);
    tap(kLogIn);
    confirm(kLoggedIn);
    chooseZone(text(kOwnRoles), "阿灯");
    EXPECT_EQ(enter(), "1-11 阿灯");
}

TEST_F(JourneyLogin, aServerThatWantsAnUpdateTestStartsTheGameAgain)
{
    startToLogin();
    giveRole();
    server.refuse("user.login", { 100001 });
    const auto goBackToLogin = [this] {
        // Counted before the tap, so that the condition below waits for a new start of the game
        // and is not content with the requests of earlier ones.
        const size_t games = server.received("sys.get_config").size();
        tap(kEnterText);
        ASSERT_TRUE(app.runUntil([&] {
            return server.received("sys.get_config").size() > games && app.findText(text(kEnterText));
        }));
        app.run(1);
        EXPECT_TRUE(WebView::live().empty()) << "The notice came already.";
    };
    // A failed ASSERT inside the lambda leaves only the lambda. This wrapper makes it end the test
    // as well.
    ASSERT_NO_FATAL_FAILURE(goBackToLogin());
    server.refuse("user.syn_red_point", { 100001 }); // Asked as soon as the city stands.
    ASSERT_NO_FATAL_FAILURE(goBackToLogin());
    app.run(1);
    see("again");
    // One from the first start and one from each of the two restarts.
    EXPECT_EQ(server.received("sys.get_update_config").size(), 3U);
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));
    app.run(1);
    see("city");
    // Each layer stands once. A restart that left the old game in place would show here as doubled
    // names.
    EXPECT_EQ(layers(), "quad container panel tutorial effects comments");
    for (const String& picture : gameModel().bitmaps)
        EXPECT_TRUE(gameModel().assetManager->hasTexture(picture)) << picture << " of an earlier game";
}

TEST_F(JourneyLogin, whoStaysOverTheTurnOfTheDayLogsInAgainAndFindsItsCounts)
{
    constexpr int kLoginAgain = 100000;
    constexpr const char* kCounts[] { "energy_buy", "gold_buy_count", "skill_point_buy", "pvp_count",
        "combat_advanced_count", "grave_search_count", "grave_battle_count", "hell_reset" };
    startGrown([&](Player& player) {
        for (const char* count : kCounts)
            player.attrs().set(count, 1);
        player.attrs()["check_in"].set("had_normal", true);
    });
    // Advances by the difference to the wanted instant, so the test does not depend on the time at
    // which it starts.
    Clock::advance(Clock::instant({ 2026, 1, 2, 5, 0, 0, 0, 0 }) - Clock::now());
    app.run(1);
    tapName("menu_30"); // The calendar itself asks for nothing.
    ASSERT_TRUE(waitFor(kLoginAgain));
    app.run(0.5);
    see("new-day");
    tap(kConfirm);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    // The server sets the counts back as the player logs in on the new day, and the game has to
    // take them over in place of the ones it held.
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));
    for (const char* count : kCounts)
        EXPECT_EQ(userModel().attrs[count], 0) << count;
    EXPECT_FALSE(userModel().attrs["check_in"]["had_normal"]);
}

TEST_F(JourneyLogin, aPageThatCannotBeLoadedHoldsNobodyUp)
{
    beKnown();
    start();
    ASSERT_TRUE(app.runUntil([] { return !WebView::live().empty(); }));
    // Plays the part of the system's web view, which reports that its page did not load.
    WebView::live().back()->tellFailed();
    ASSERT_TRUE(waitFor(kNoLine));
    app.run(1);
    see("failed");
    tap(kConfirm);
    giveRole();
    tap(kEnterText);
    EXPECT_TRUE(app.runUntil([this] { return isInCity(); }));
}

TEST_F(JourneyLogin, anAgreementThatCouldNotBeLoadedOpensAgainByItsLink)
{
    start();
    // beKnown() was not called, so the agreement comes first and has to be accepted before the
    // login.
    ASSERT_TRUE(app.runUntil([] { return !WebView::live().empty(); }));
    WebView::live().back()->tellFailed();
    ASSERT_TRUE(waitFor(kNoLine));
    app.run(1);
    see("message");
    tap(kConfirm);
    app.tap({ 60, 30 }); // The link.
    loadPage();
    tap(*app.findAll<C_CheckBox>().at(0)->childAt(0));
    tap(kConfirm);
    loadPage();
    see("notice");
    const Ref<WebView> notice = WebView::live().back();
    const double top = notice->y();
    // Alt and Minus shrink the picture to 0.9, Alt and Equals bring it back to 1.0. A notice at
    // 200 has to move to 180 and back, as a native view does not follow the picture by itself.
    for (const auto& [code, scale] : { std::pair { KeyCode::Minus, 0.9 }, { KeyCode::Equals, 1.0 } }) {
        KeyEvent key(Application::kKeyDown, code);
        key.alt = true;
        app.keyDown(key);
        app.step();
        EXPECT_NEAR(notice->y(), top * scale, 1) << "It goes with the picture.";
    }
    tap(kConfirm);
    EXPECT_TRUE(isOpen("PanelLogin"));
}

TEST_F(JourneyLogin, theOfflineGameNeedsNoServer)
{
    changeSetting("on_line=\"1\"", "on_line=\"0\"");
    // Set before the start, so that a request to the server would fail from the first moment on.
    server.http().refuse(true);
    beKnown();
    start({ .asksForUpdates = false });
    loadPage();
    tap(kConfirm);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    app.run(1);
    see("login");
    tap(kEnterText);
    EXPECT_TRUE(app.runUntil([this] { return isInCity(); }));
}
