/*
 * Plays the client with tutorials written by the tests, and checks which touches reach the game
 * beneath, which saves reach the server and how a first battle leads on to the city or the intro.
 * Steps go in as JSON through script(), which has to happen before the tutorial or battle that
 * plays them begins. After that the tests tap, let the app run and compare step() with what the
 * screen shows and savedCodes() with what the server has received.
 */
#include "tests/journeys/Journey.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/GuideManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/main/bottom/PanelBottom.h"
#include "platform/value/Json.h"

// The tutorial's engine in the whole client, with steps of these tests.
namespace {

class GuideJourney : public Journey {
protected:
    static ModelGuide& guide() { return model<ModelGuide>(); }
    // Puts the steps in under the name of the group. The outer list holds guides and each guide is
    // a list of steps, so [[{...}]] is one guide with one step. In CGUIDE a step is a pair: a
    // number, then its attributes.
    static void script(const char* group, std::string_view steps)
    {
        gameModel().cfg_SystemSimple.set("open_guide", 2);
        gameModel().cfg_Guide.set(group, readJson(steps).value());
    }
    // -1 stands for no running tutorial, so that it cannot be taken for the first step, which is
    // 0.
    static int step() { return guide().guide ? guide().guide->step : -1; }
    static void save(int code)
    {
        announce(MainEvent::SAVE_GUIDE, Value::record({ { "gid", "A" }, { "code", code } }));
    }

    // In the order of arrival, with a space after each code: 5 and then 7 read "5 7 ". A refused
    // call is listed too, as the 8 further down shows. Without calls it is empty.
    String savedCodes() const
    {
        String codes;
        for (const Value& call : server.received("user.do_guide"))
            codes += call["params"]["code"].toText() + " ";
        return codes;
    }
    void tapAndWait(Point point)
    {
        app.tap(point);
        app.run(0.7);
    }
    // Needs the login screen, and returns with the battle held at step 0. The setting decides
    // where the battle leads: the tests use 1 for the city and -1 for the intro.
    void enterForFirstBattle(int setting)
    {
        gameModel().cfg_SystemSimple.set("begin_fight_guide", setting);
        script("CGUIDE", R"([[[4, {"story": {"id": 61222, "sp": {"id": "user"}}}],
            [4, {"mask": {"wr": {"id": "A013"}, "free": 1}}],
            [4.5, {"mask": {"swap": "A017", "x": 80, "y": 830, "hand": 0, "t": 2}}]]])");
        // Guide 0 is left empty, so the step belongs to guide 1, the id that the city is expected
        // to start with.
        script("A", R"([[], [{"story": {"id": 61223, "sp": {"id": "A020"}}}]])");
        tap(kEnterText);
        ASSERT_TRUE(waitForFight());
        ASSERT_TRUE(app.runUntil([] { return step() == 0; }));
        app.run(1);
        EXPECT_FALSE(PanelFight::isPlay);
    }

    // Counted from the lower edge: a height of 960 gives y = 906, where the masks below have their
    // hole.
    const Point menu { 586, usualHeight() - 54 };
};

}

// Step 0 is a story, step 1 a free mask, step 2 a mask with a hole and step 3 blocks without a
// hole. The same tap on the menu button moves step 1 on without opening the bar, but in step 2 it
// goes through the hole, opens the bar and moves the tutorial on as well.
TEST_F(GuideJourney, letsTouchesThroughTheHoleOnly)
{
    startGrown();
    script("G", R"([[
        {"story": {"id": 61223, "sp": {"id": "A020", "act": "cheer0", "pop": {"id": 61224}}}},
        {"mask": {"x": 586, "y": 906, "yy": 100, "r": 60, "free": 1},
         "story": {"id": 61225, "y": 520, "align": 1, "sp": {"id": "user"}}},
        {"mask": {"x": 586, "y": 906, "yy": 100, "w": 104, "h": 104, "r": 20},
         "story": {"id": 61222, "w": 420, "h": 150, "y": 700, "name": "del"}},
        {"mask": {"free": 0}}]])");
    const auto bar = app.findAll<PanelBottom>().at(0);
    ASSERT_TRUE(GuideManager::instance().startGuide("G"));
    tapAndWait(menu);
    EXPECT_EQ(step(), 0) << "A new step takes no touches at first.";
    tapAndWait({ 320, 100 });
    EXPECT_EQ(step(), 0);
    app.run(2.2);
    see("story");
    tapAndWait({ 320, 101 });
    see("round");
    tapAndWait(menu);
    EXPECT_EQ(step(), 2);
    EXPECT_FALSE(bar->isShow()) << "The hole of a free mask passes nothing.";
    see("hole");
    tapAndWait({ 60, 60 });
    EXPECT_FALSE(isOpen("PanelSetting"));
    announce(MainEvent::BREAK_ENERGY); // As by a tap on what a step points at.
    app.run(0.5);
    tap(kConfirm);
    EXPECT_EQ(server.received("user.energy_buy").size(), 1U) << "What asks meanwhile can be answered.";
    EXPECT_EQ(step(), 2);
    tapAndWait(menu);
    EXPECT_TRUE(bar->isShow());
    EXPECT_EQ(step(), 3);

    // A hold outlasts the blockers of the steps before it, and ends with the tutorial.
    guide().prevGuide();
    guide().nextGuide();
    guide().wait();
    app.run(1);
    // The menu button would fold the bar away, so a bar that still shows proves that the tap was
    // held. After finishGuide() the same tap closes it.
    tapAndWait(menu);
    EXPECT_TRUE(bar->isShow());
    guide().finishGuide();
    tapAndWait(menu);
    EXPECT_FALSE(bar->isShow());
}

// The first 5 goes out at once. The second 5, the 6 and the 7 come while it is under way, and just
// the latest of them follows, hence "5 7 ". A refusal must not block the line either: after the
// refused 8 the closing -1 is still sent.
TEST_F(GuideJourney, sendsTheLatestSaveWhenTheLineIsFree)
{
    startToCity();
    for (const int code : { 5, 5, 6, 7 })
        save(code);
    app.run(1);
    EXPECT_EQ(savedCodes(), "5 7 ");
    server.refuse("user.do_guide", { 20257 });
    save(8);
    save(ModelGuide::kFinished);
    app.run(1);
    EXPECT_EQ(savedCodes(), "5 7 8 -1 ");
    server.withPlayer([](Player& player) { EXPECT_FALSE(player.attrs()["guide"].has("A")); });
}

TEST_F(GuideJourney, aFailureThatNoStepWaitsForChangesNothing)
{
    startGrown();
    script("G", R"([[{"mask": {"free": 0}}]])");
    ASSERT_TRUE(GuideManager::instance().startGuide("G"));
    guide().wait();
    // Both requests go out in each round, and the method being refused is what differs. The
    // message is confirmed, and the tutorial has to be waiting at step 0 as before.
    for (const char* method : { "user.syn_red_point", "user.do_guide" }) {
        server.refuse(method, { 10000, method });
        gameModel().mailTime = -1;
        announce(MainEvent::CHECK_GET_MSG);
        // One more than the saves received so far: 1 if there were none, then 2, so the second
        // round does not repeat the first one's code.
        save(static_cast<int>(server.received("user.do_guide").size()) + 1);
        ASSERT_TRUE(waitFor(method));
        app.run(1);
        tap(kConfirm);
        EXPECT_TRUE(guide().isWaiting()) << method;
        EXPECT_EQ(step(), 0) << method;
    }
}

TEST_F(GuideJourney, aNewPlayerFightsBeforeSeeingTheCity)
{
    startToLogin();
    giveRole();
    enterForFirstBattle(1);
    EXPECT_FALSE(isOpen("PanelCenter"));
    EXPECT_EQ(savedCodes(), "");
    see("battle");
    tapAndWait({ 320, 400 });
    see("unit");
    tapAndWait({ 320, 400 });
    ASSERT_TRUE(app.runUntil([] { return step() == 2; }));
    app.run(0.8);
    see("swap");

    // Nobody drags the reserve that step 2 asks for; the battle has to reach its end and open the
    // city all the same.
    ASSERT_TRUE(app.runUntil([this] { return isOpen("PanelCenter"); }));
    app.run(1);
    see("city");
    EXPECT_EQ(savedCodes(), "1 ");
    EXPECT_FALSE(PanelFight::instance);
    EXPECT_FALSE(app.findText(text(kEnterText))) << "The login screen has gone.";
    ASSERT_TRUE(guide().guide);
    EXPECT_EQ(guide().guide->id, 1);
    tapAndWait({ 320, 400 });
    tapName("portrait");
}

TEST_F(GuideJourney, aFirstBattleThatIsLostLeadsToTheCityToo)
{
    startToLogin();
    giveRole();
    gameModel().cfg_SystemSimple.set("begin_fight_guide", 1);
    // A single step without story or mask, so nothing of the tutorial covers this battle.
    script("CGUIDE", "[[[90, {}]]]");
    tap(kEnterText);
    ASSERT_TRUE(waitForFight());
    // Held here, so that the winner can still be read if the client lets go of the battle
    // meanwhile.
    const Ref<CommandFight> battle(CommandFight::instance);
    ASSERT_TRUE(app.runUntil([&] { // The reserves step in one by one.
        for (const auto& hero : battle->getTeamList(1))
            hero->dead();
        return battle->winner == 2;
    }));
    EXPECT_TRUE(app.runUntil([this] { return isOpen("PanelCenter"); }));
    app.run(1);
    EXPECT_EQ(savedCodes(), "1 ");
}

TEST_F(GuideJourney, theFirstBattleMayComeBeforeTheIntro)
{
    struct Intro final : PanelBase {
        Intro() { setType(PANEL_TOP); }
    };
    // A bare panel takes the intro's place, as the test asks just whether it opens.
    registerPanel<Intro>("PanelMoive");
    startToLogin();
    enterForFirstBattle(-1);
    guide().finishGuide();
    EXPECT_TRUE(app.runUntil([this] { return isOpen("PanelMoive"); }));
    app.step(); // The save may still be on its way.
    EXPECT_EQ(savedCodes(), "1 ");
    EXPECT_FALSE(PanelFight::instance);
}
