/*
 * Plays the first-time tutorial through to its end, undisturbed and with things going wrong on the
 * way. Each test starts a newcomer, follows the guide to a chosen step or condition, and there
 * restarts, spoils a request, loses a battle or changes a hero. Most then go on to the end, where
 * expectAllLearnt() compares the server's player with what the whole tutorial should have left.
 * Progress is read from the guide model through stage(), while stepsDone tells which steps were
 * followed.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "tests/game/JsonText.h"
#include "tests/journeys/GuidedJourney.h"

using testing::Contains;
using testing::IsSupersetOf;
using testing::Not;

// The first-time tutorial of the sample world.
namespace {

constexpr int kGirl = 0, kBoy = 1;
constexpr int kLost = 20339;
// Stages 1 to 16 have a successor; the loops over stages stop before this one.
constexpr int kLastStage = 17;

// All that the steps ask the server for.
constexpr const char* kMethods[] { "user.do_guide", "user.wager", "user.pk_combat_main_init",
    "user.pk_combat_main", "user.equip_up", "user.skill_point_use", "user.task_info", "user.task_done",
    "user.avatar_star_up", "user.avatar_unlock", "user.equip_up_all", "user.rank_up" };

class TutorialJourney : public GuidedJourney {
protected:
    using GuidedJourney::GuidedJourney;

    static int stage()
    {
        const Ref<Guide> at = model<ModelGuide>().guide;
        // 0 stands for no guide at all and also for a guide of another group, such as the opening
        // battle's CGUIDE.
        return at && at->group == "A" ? at->id : 0;
    }
    static bool isOver() { return !model<ModelGuide>().hasAGuide() && step().empty(); }

    // To the end, confirming each alert of that text. Answers how many there were.
    int followThroughAlerts(const String& alert, const std::function<void(const char* method)>& spoilNext)
    {
        // One failure for each method is prepared before the first step, and waits until that
        // method is sent.
        for (const char* method : kMethods)
            spoilNext(method);
        // These are also sent from other screens than the first time.
        std::map<int, const char*> again { { 7, "user.wager" }, { 14, "user.pk_combat_main_init" } };
        int alerts = 0;
        EXPECT_TRUE(followUntil([&] {
            if (const auto due = again.extract(stage()))
                spoilNext(due.mapped());
            if (app.findText(alert)) {
                app.run(1);
                see("alert");
                tap(kConfirm);
                ++alerts;
                // Lets the alert go away before the next look, so that it is not counted twice.
                app.run(1);
            }
            return isOver();
        }));
        return alerts;
    }

    void expectAllLearnt()
    {
        app.run(1);
        EXPECT_FALSE(isBlocked());
        // Asked of the server's player and not of the client's model, so it shows what was really
        // stored.
        server.withPlayer([](Player& player) {
            const Value leader = player.hero(player.record()["leader"].toText());
            EXPECT_FALSE(player.attrs()["guide"].has("A"));
            EXPECT_EQ(player.record()["avatars"].size(), 4);
            EXPECT_EQ(player.attrs()["combat"].toText(), "B01,6");
            EXPECT_EQ(leader["star"].toInt(), 1);
            EXPECT_EQ(leader["rank"].toInt(), 1);
            EXPECT_EQ(leader["skills"][0].toInt(), 2);
        });
    }
};

class WholeTutorial : public TutorialJourney, public testing::WithParamInterface<std::pair<double, int>> {
protected:
    WholeTutorial()
        : TutorialJourney(GetParam().first)
    {
    }
};

}

TEST_P(WholeTutorial, isPlayedByTappingWhereItPoints)
{
    startAsNewcomer(GetParam().second);
    ASSERT_TRUE(followUntil(isOver));
    expectAllLearnt();
    see("free");
    EXPECT_THAT(stepsDone,
        IsSupersetOf({ "CGUIDE-0-0", "CGUIDE_RAGE_2-0-0", "CGUIDE-1-3", "C0001_SUPER_1-0-0",
            "C1006_SWAP_2-0-0", "C1006-2-0", "A-17-2" }));

    // The tutorial must also stay away for a client that starts anew and knows only what the
    // server kept.
    restartToGame();
    app.run(2);
    EXPECT_EQ(step(), "");
    EXPECT_FALSE(isBlocked());
}

// Two runs, not four: each height is played with one of the two roles.
INSTANTIATE_TEST_SUITE_P(
    Heights, WholeTutorial, testing::Values(std::pair(960, kBoy), std::pair(1136, kGirl)));

// Each stage is broken off before its goal, and comes again.
TEST_F(TutorialJourney, aStageThatWasBrokenOffBeginsAgain)
{
    startAsNewcomer(kGirl);
    // The opening is broken off in its second part and must begin again with its first.
    ASSERT_TRUE(followTo("CGUIDE-1-0"));
    restartToGame();
    ASSERT_TRUE(followTo("CGUIDE-0-0"));
    for (int id = 1; id < kLastStage; ++id) {
        SCOPED_TRACE(id);
        // Step 2 or later means that the stage is well under way. stage() is asked first, since it
        // answers an id above 0 only when there is a guide to read the step from.
        ASSERT_TRUE(followUntil([&] { return stage() == id && model<ModelGuide>().guide->step >= 2; }));
        restartToGame();
        ASSERT_EQ(stage(), id);
    }
    ASSERT_TRUE(followUntil(isOver));
    expectAllLearnt();
}

// Each stage is left as soon as its goal is met, so that the next one begins in the city.
TEST_F(TutorialJourney, aStageWhoseGoalIsMetDoesNotComeAgain)
{
    // One goal for each of the stages 1 to 16, in their order: the third, user.equip_up, ends
    // stage 3.
    const char* const goals[] { "user.wager", "user.pk_combat_main", "user.equip_up", "user.pk_combat_main",
        "user.skill_point_use", "user.pk_combat_main", "user.wager", "user.pk_combat_main", "user.task_done",
        "user.avatar_star_up", "user.pk_combat_main", "user.task_done", "user.avatar_unlock",
        "user.pk_combat_main", "user.equip_up_all", "user.rank_up" };
    startAsNewcomer(kBoy);
    int id = 1;
    for (const char* method : goals) {
        SCOPED_TRACE(id);
        ASSERT_TRUE(followUntil([&] { return !server.received(method).empty(); }));
        restartToGame();
        // The next stage must stand right after the restart: once user.wager has been received in
        // stage 1, this expects 2.
        ASSERT_EQ(stage(), ++id);
    }
    ASSERT_TRUE(followUntil(isOver));
    expectAllLearnt();
}

TEST_F(TutorialJourney, goesOnAfterEachRefusal)
{
    const String busy = "灯城正在添油，稍后再来。";
    startAsNewcomer(kBoy);
    // As in a table that points at what a reply brings, where ours waits for it.
    for (const auto& [id, step] : { std::pair { 13, 5 }, { 14, 5 } })
        gameModel().cfg_Guide["A"][id][step].set("mask", json(R"({"x": 320, "y": 480, "w": 60, "h": 60})"));
    const int alerts = followThroughAlerts(busy, [&](const char* method) {
        server.refuse(method, { 10000, busy });
    });
    // 12 methods and the 2 repeated ones make 14. More would mean that a failure was announced
    // twice, fewer that one was never met or never shown.
    EXPECT_EQ(alerts, std::ssize(kMethods) + 2);
    expectAllLearnt();
}

TEST_F(TutorialJourney, goesOnAfterEachLostReply)
{
    startAsNewcomer(kGirl);
    // The request is sent but its reply is held back, so the alert is the client's own text and
    // not one from the server.
    const int alerts = followThroughAlerts(text(kLost),
        [this](const char* method) { server.http().expect({ .fault = Fault::HoldBack, .at = method }); });
    EXPECT_EQ(alerts, std::ssize(kMethods) + 2);
    expectAllLearnt();
}

TEST_F(TutorialJourney, aLostBattleIsFoughtAgain)
{
    startAsNewcomer(kBoy);
    ASSERT_TRUE(followTo("A-4-2"));
    ASSERT_TRUE(followToEnd());
    fightToEnd(Outcome::Defeat);
    // Cleared after the defeat, so that the steps found below belong to the second attempt.
    stepsDone.clear();
    ASSERT_TRUE(followTo("A-5-0"));
    EXPECT_THAT(stepsDone, Contains("A-4-2"));
    EXPECT_THAT(stepsDone, Not(Contains("A-4-1"))) << "The stage shows already.";
}

TEST_F(TutorialJourney, aHeroInDangerIsPointedAt)
{
    startAsNewcomer(kBoy);
    ASSERT_TRUE(followTo("A-4-2"));
    ASSERT_TRUE(followToEnd());
    ASSERT_TRUE(waitForFight());
    const auto endanger = [&](int index) {
        const Ref<Warrior> hero = CommandFight::instance->team1List[index];
        // Health and energy are filled first, and the warning about full energy is awaited before
        // health drops. The fight must then stand still until the hero is tapped.
        hero->addHp(hero->hpMax);
        hero->addMp(hero->mpMax);
        ASSERT_TRUE(app.runUntil([&] { return hero->mpWarnType == 2; }));
        // A tenth of the full health: 50 of 500.
        hero->hp = hero->hpMax / 10;
        hero->refreshHp();
        app.run(1);
        ASSERT_FALSE(PanelFight::isPlay);
    };
    for (const int index : { 0, 1 }) {
        endanger(index);
        see("danger");
        ASSERT_TRUE(followUntil([] { return PanelFight::isPlay; }));
        app.run(0.1);
        EXPECT_GT(CommandFight::instance->superNum, 0);
        // The first hero's super attack has to end before the second hero is put in danger, or the
        // two would overlap.
        ASSERT_TRUE(app.runUntil([] { return CommandFight::instance->superNum == 0; }, 10));
    }
}

TEST_F(TutorialJourney, theFirstVictoryOutlivesClientAndServer)
{
    startAsNewcomer(kBoy);
    ASSERT_TRUE(followTo("A-2-2"));
    EXPECT_EQ(model<ModelPVE>().combatId, "C0001");

    model<ModelGuide>().skipGuide(); // It leads straight to the battle.
    tapName("formation");
    tapName("enter");
    ASSERT_TRUE(followTo("A-3-0"));
    // The last such request is the one from the battle just fought.
    EXPECT_EQ(server.received("user.pk_combat_main").back()["params"]["sign"].toInt(), 1);
    EXPECT_FALSE(app.findName("C0001"));
    EXPECT_EQ(model<ModelPVE>().combatId, "C0002");

    const String name = userModel().name;
    restartToGame();
    EXPECT_EQ(userModel().name, name);
    ASSERT_TRUE(followTo("A-4-2"));
    // After the restart the guide must lead to the second stage, not back to the one already won.
    EXPECT_EQ(model<ModelPVE>().combatId, "C0002");
}
