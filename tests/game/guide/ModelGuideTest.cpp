/*
 * Drives the tutorial model through whole groups of steps and checks where it stands after each
 * move. A group is a list of stages, each a list of steps, and a position reads as group, stage id
 * and step. The tests put small groups into the configuration, start them on a layer that hangs in
 * the scene, and then advance by hand or let the app's time run. Others set the player's
 * attributes and ask whether a group is due, can start, or is done with.
 */
#include "game/view/layer/guide/ModelGuide.h"
#include "game/manager/GuideManager.h"
#include "game/view/layer/guide/GuideLayer.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/ModelGodTask.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "platform/value/Json.h"
#include "tests/game/JsonText.h"
#include "tests/game/PanelTest.h"

namespace {

class Tutorial : public PanelTest {
protected:
    // Members are initialised before this body runs, so the layer exists when it joins the root.
    // The value 2 for open_guide lets groups start; with 1, startGuide refuses.
    Tutorial()
    {
        model<ModelDragon>();
        model<ModelGodMain>();
        model<ModelGodTask>();
        model<ModelGraveOre>();
        game.cfg_SystemSimple.set("open_guide", 2);
        root->addChild(layer);
    }
    // Gives for example "G 1.1" for the second step of the second stage, or "none" when no guide
    // is running, so one comparison checks all three parts.
    String place() const
    {
        const auto& at = guide.guide;
        return at ? at->group + " " + std::to_string(at->id) + "." + std::to_string(at->step) : "none";
    }
    String next()
    {
        guide.nextGuide();
        return place();
    }

    ModelGuide& guide = model<ModelGuide>();
    const Ref<GuideLayer> layer = make<GuideLayer>();
};

}

TEST_F(Tutorial, passesOverStepsByOpenPanelsAndKeepsTheGroupDone)
{
    plain("PanelOfTest", PanelBase::PANEL_THREE);
    views.showPanel("PanelOfTest");
    // A panel name passes a step over while that panel is open, and a name with a minus does so
    // while it is not open. PanelOfTest is open, so 0.0 and 0.2 are passed over and 0.3 is shown.
    // The number 1 is shown at 0.1, yet passed over at the start of the next stage.
    game.cfg_Guide.set(
        "G", json(R"([[{"skip": "view.test::PanelOfTest"}, {"skip": 1}, {"skip": "-PanelOther"},
        {"skip": "-PanelOfTest"}], [{"skip": 1}, {}], []])"));
    ASSERT_TRUE(guide.startGuide(guide.newGuide("G")));
    EXPECT_EQ(place(), "G 0.1");
    EXPECT_EQ(next(), "G 0.3");
    EXPECT_TRUE(guide.hasGuide("G"));
    EXPECT_EQ(next(), "G 1.1");
    // One step back is possible within the stage and a second is not; going on then returns to
    // 1.1.
    EXPECT_TRUE(guide.prevGuide());
    EXPECT_FALSE(guide.prevGuide());
    EXPECT_EQ(next(), "G 1.1");
    EXPECT_FALSE(guide.nextGuide(false));
    EXPECT_EQ(next(), "none");

    // The mark that a group is done outlives init(), but belongs to the uid: another player still
    // has the group.
    guide.init();
    EXPECT_FALSE(guide.hasGuide("G"));
    user.uid = "another";
    guide.init();
    EXPECT_TRUE(guide.hasGuide("G"));
    game.cfg_SystemSimple.set("open_guide", 1);
    EXPECT_FALSE(guide.startGuide(guide.newGuide("G")));
}

TEST_F(Tutorial, followsTheBattlesClock)
{
    // Timed steps are pairs of seconds and attributes, while the guide's clock counts
    // milliseconds: 2.5 is not due at 2499 and is due at 2500.
    game.cfg_Guide.set("C9", json(R"([[[2.5, {}], [4, {}], [-1, {"n": 1}], [-1, {"n": 2}]], [[0, {}]]])"));
    EXPECT_FALSE(guide.startGuide(guide.newGuide("C9"))) << "Without a clock nothing timed comes due.";
    const auto timed = guide.newGuide("C9", 0, 0, 2499);
    EXPECT_TRUE(guide.getGuideAttrs(*timed) == 0);
    timed->ms = 2500;
    ASSERT_TRUE(guide.startGuide(timed));
    // The step at 4 seconds has not come due, so nothing is shown, but the position has already
    // moved on to it.
    EXPECT_EQ(next(), "none");
    EXPECT_EQ(timed->step, 1);

    const auto victory = guide.newGuideScene("C9", 0);
    // Passing true puts the added steps before the scene's own, so 3 and 4 come ahead of 1 and 2.
    victory->addSteps(json(R"([{"n": 3}, {"n": 4}])"), true);
    ASSERT_TRUE(guide.startGuide(victory));
    String shown;
    for (; guide.isGuide(); guide.nextGuide())
        shown += guide.getGuideAttrs(*victory)["n"].toText();
    EXPECT_EQ(shown, "3412");
    // The scene was only stage 0; the group stays open until its last stage has been played, as
    // happens below. There is no stage 2, hence no scene for it.
    EXPECT_TRUE(guide.hasGuide("C9"));
    EXPECT_FALSE(guide.newGuideScene("C9", 2));

    ASSERT_TRUE(guide.startGuide(guide.newGuide("C9", 1, 0, 0)));
    EXPECT_EQ(next(), "none");
    EXPECT_FALSE(guide.hasGuide("C9"));
}

TEST_F(Tutorial, drawsNothingLateForAStepThatHasEnded)
{
    // Stage 0 waits through its story's "sp" and stage 1 through "d", one second each. The mask of
    // stage 2 ends by itself.
    game.cfg_Guide.set("G", json(R"([[{"story": {"id": 20045, "sp": {"id": "A900", "t": 1}}}],
        [{"d": 1, "story": {"id": 20045}, "mask": {"t": 1}}], [{"mask": {"end": 1, "t": 0.5}}, {}]])"));
    for (const int id : { 0, 1 }) {
        ASSERT_TRUE(guide.startGuide(guide.newGuide("G", id)));
        guide.skipGuide();
        // Two seconds outlast both delays, so a drawing that was still pending after skipGuide
        // would show up here.
        app.run(2);
        EXPECT_FALSE(app.findName("step")) << id;
    }
    guide.startGuide(guide.newGuide("G"));
    EXPECT_TRUE(guide.isWaiting()) << "A screen that opens now would lie under the step.";
    app.run(1.1);
    EXPECT_TRUE(app.findName("step"));
    EXPECT_FALSE(guide.isWaiting());

    guide.startGuide(guide.newGuide("G", 2));
    // The step still stands after 0.8 seconds and is over by 1.2, without a call to nextGuide; the
    // empty step behind it does not hold the guide either.
    app.run(0.8);
    EXPECT_EQ(place(), "G 2.0");
    app.run(0.4);
    EXPECT_EQ(place(), "none");
}

TEST_F(Tutorial, fitsARecordToATallStageOnce)
{
    // The taller stage adds 88 to y, and yy is removed once it has been used. Without that, the
    // second call would move the mask again. Because h is 0, it stays 0 and keeps its hh.
    const Value mask = json(R"({"y": 100, "yy": 50, "h": 0, "hh": 10})");
    game.stageHeight = 1136;
    guide.init();
    guide.formatAttrs(mask);
    guide.formatAttrs(mask);
    EXPECT_EQ(writeJson(mask), R"({"y":188,"h":0,"hh":10})");
}

TEST_F(Tutorial, startsAFeaturesGroupOnlyWhileItIsNew)
{
    // An answer of 1 means the group is due, -1 leaves it for later, and 0 means its moment has
    // passed. After 0 the group no longer counts as open, which the loop checks through hasGuide.
    // For ADVANCED, "combat_advanced" at ["B01", 2] is still in time and ["B01", 3] is too late.
    const struct {
        const char* group;
        int lv;
        const char* attrs;
        int answer;
    } cases[] = {
        { "ADVANCED", 99, R"({"combat": ["B01", 0]})", -1 },
        { "ADVANCED", 99, R"({"combat": ["B03", 0], "combat_advanced": ["B01", 2]})", 1 },
        { "ADVANCED", 99, R"({"combat": ["B03", 0], "combat_advanced": ["B01", 3]})", 0 },
        { "PVP", 1, "{}", -1 },
        { "PVP", 99, "{}", 1 },
        { "UNIVERSE", 99, R"({"universe": [0]})", 1 },
        { "UNIVERSE", 1, R"({"universe_count": 1})", 0 },
        { "DRAGON", 99, R"({"combat": ["B01", 7], "dragon": {"D01": []}})", -1 },
        { "DRAGON", 99, R"({"combat": ["B02", 0]})", 1 },
        { "HELL", 99, R"({"hell_first_guide": 1})", 0 },
        { "GRAVE", 1, R"({"grave_operation": 1})", -1 },
        { "GRAVE", 99, R"({"grave": {"mode": 60}})", 0 },
        { "HORCRUX", 99, R"({"horcrux": {"H1": {"lv": 1}}})", 1 },
        { "HORCRUX", 99, R"({"horcrux": {"H1": {"lv": 2}}})", 0 },
        { "GODWEAPON1", 99, R"({"god": {"G0005": 0}})", 0 },
        { "GODWEAPON2", 99, "{}", -1 },
        { "GODWEAPON3", 99, R"({"god": {"G0005": 0}})", 1 },
        { "GODWEAPON3", 99, R"({"god": {"G0001": 0}})", 0 },
    };
    for (const auto& [group, lv, attrs, answer] : cases) {
        SCOPED_TRACE(String(group) + attrs);
        // Drops the done marks of earlier rows, so that the result of a row does not depend on its
        // place in the table.
        guide.clearDoneGuide();
        game.cfg_Guide.set(group, json("[[{}]]"));
        user.lv = lv;
        user.attrs = json(attrs);
        EXPECT_EQ(guide.checkGuide(group), answer);
        EXPECT_EQ(guide.hasGuide(group), answer != 0);
    }
    // PVP is due at level 99 in the table, but an open panel of this kind postpones it.
    plain("PanelOfTest", PanelBase::PANEL_ONE);
    views.showPanel("PanelOfTest");
    EXPECT_EQ(guide.checkGuide("PVP"), ModelGuide::kNotNow);
}

TEST_F(Tutorial, startsNoGroupThatThePlayerCannotFollow)
{
    user.lv = 99;
    // Being due is not enough to start. GODWEAPON3 also needs I4610 in the bag, and DRAGON needs a
    // dragon the player owns; without them checkGuide still answers kDue, but startIfDue refuses.
    const struct {
        const char *group, *attrs;
        int stones;
        bool starts;
    } cases[] = {
        { "GODWEAPON3", R"({"god": {"G0005": 0}})", 0, false },
        { "GODWEAPON3", R"({"god": {"G0005": 0}})", 9, true },
        { "DRAGON", R"({"combat": ["B02", 0], "dragon": {}})", 0, false },
        { "DRAGON", R"({"combat": ["B02", 0], "dragon": {"D01": []}})", 0, true },
    };
    for (const auto& [group, attrs, stones, starts] : cases) {
        SCOPED_TRACE(String(group) + attrs);
        game.cfg_Guide.set(group, json("[[{}]]"));
        user.attrs = json(attrs);
        user.bag.set("I4610", stones);
        EXPECT_EQ(guide.checkGuide(group), ModelGuide::kDue);
        EXPECT_EQ(guide.startIfDue(group), starts);
        guide.skipGuide();
    }
}

TEST_F(Tutorial, goesOnFromOneArtifactGroupToTheNext)
{
    for (const char* group : { "GODWEAPON2", "GODWEAPON3" })
        game.cfg_Guide.set(group, json("[[{}]]"));
    // Finishing the one group leads straight into the other, with no call that starts it.
    guide.startGuide(guide.newGuide("GODWEAPON2"));
    EXPECT_EQ(next(), "GODWEAPON3 0.0");
    EXPECT_EQ(next(), "none");
}

TEST_F(Tutorial, resumesAtTheFirstGoalThatIsNotMet)
{
    // Eighteen stages of two steps each, so a stage number in the expected places can come only
    // from the player's progress, not from gaps in the configuration.
    const Value stages = Value::list();
    for (int id = 0; id <= 17; ++id)
        stages.push(json("[{}, {}]"));
    game.cfg_Guide.set("A", stages);
    game.cfg_SystemSimple.set(
        "wager_guide", json(R"({"w1": {"A001": 1}, "w2": {"A001": 1}, "w3": {"A001": 1}})"));
    user.leader = "A900";
    user.attrs = json(R"({"guide": {"A": 0}, "combat": ["B02", 0]})");
    user.task = json(R"({"level_up_v": [1], "combat_main": [1]})");
    user.avatars
        = json(R"({"A001": {}, "A900": {"s_rank": [1, 1, 1, 1, 1, 1, 1, 1], "skills": [2], "rank": 1}})");
    guide.cityReached();
    EXPECT_EQ(place(), "none") << "The first battle comes before the city.";

    // A stored stage of 3 resumes at 10, since the goals between count as met by the tasks and
    // avatars above.
    user.attrs["guide"].set("A", 3);
    guide.cityReached();
    EXPECT_EQ(place(), "A 10.0");
    EXPECT_FALSE(guide.hasFightGuide()) << "Leaving a battle now must not begin the tutorial anew.";
    // A guide already under way in stage 12 goes on to the next stage instead of falling back to
    // 10.
    guide.guide->id = 12;
    guide.guide->step = 1;
    guide.cityReached();
    EXPECT_EQ(place(), "A 13.0");

    guide.skipGuide();
    // With a star on the leader, the goals up to 16 are met as well. Stage 17 is the last one, and
    // hasAGuide is already false there.
    user.avatars["A900"].set("star", 1);
    guide.cityReached();
    EXPECT_EQ(place(), "A 17.0");
    EXPECT_FALSE(guide.hasAGuide());
}
