/*
 * Runs tutorials inside real battles and checks when they come, whether they pause the battle and
 * what ends them. Most tests put their own steps into cfg_Guide with teach(), begin a battle that
 * against() describes, and then pass time, touch the screen or kill units until the tutorial
 * reacts. Steps have to be taught before begin(). PanelFight::isPlay tells whether the battle
 * runs, and tutorial().isGuide() whether a lesson is up.
 */
#include "game/data/ModelUser.h"
#include "game/manager/GuideManager.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "tests/journeys/Battlefield.h"

// What a tutorial does to the battle that it explains, with steps of these tests.
namespace {

class BattleLesson : public Battlefield {
protected:
    BattleLesson() { gameModel().cfg_SystemSimple.set("open_guide", 2); }

    static ModelGuide& tutorial() { return model<ModelGuide>(); }
    // The occasion becomes the end of the key: "_RAGE_1" is stored as CTEST0_RAGE_1, and
    // startFightGuide("SHOWN") finds what was taught as "_SHOWN". An empty occasion gives plain
    // CTEST0, whose steps here start with a number such as 0.5.
    static void teach(const String& occasion, std::string_view steps)
    {
        gameModel().cfg_Guide.set("CTEST0" + occasion, json(steps));
    }
    // Two waves against those enemies. Nobody can kill or be killed in time.
    static Ref<FightData> against(const String& enemies, int mode = ModelPVE::FIGHT)
    {
        // The enemies are pasted in as text, so the argument may be one object or several with
        // commas between them, without brackets of its own.
        const Value wave = json(R"(["M01", [[)" + enemies + R"(], []],
            [[{"id": "A001", "lv": 10}, {"id": "A002", "lv": 10}], [{"id": "A003", "lv": 10}]]])");
        const Value stage = json(R"({"extra_all": {"add": {"hp0": 100000}}})");
        stage.set("line", Value::list({ wave, wave.copyValues() }));
        return describe(stage, mode);
    }
    static Point middleOf(Warrior& unit)
    {
        // The rectangle is brought up to date before it is read, as the result is used as a place
        // to touch. A body at x 100 with a width of 60 gives 130.
        unit.warriorSpr()->updateBodyRect();
        const Rect body = *unit.warriorSpr()->bodyRect;
        return { body.x + body.width / 2, body.y + body.height / 2 };
    }
    // The finger stays on the fighter.
    void dragReserveOnto(Warrior& fighter)
    {
        const Ref<Warrior> reserve = fight().bench1List[0];
        // The reserve may still be cooling down from an earlier swap, so a second drag in the same
        // battle has to wait here first.
        ASSERT_TRUE(app.runUntil([&] { return reserve->swapCDMS() == 0; }));
        app.touch(0, TouchPhase::Began, { reserve->icon->x(), reserve->icon->y() - 60 });
        app.run(0.2);
        app.touch(0, TouchPhase::Moved, middleOf(fighter));
        app.run(0.2);
        // Proves that the drag has begun and found its target. Without this a test about ending
        // drags could pass with no drag at all.
        ASSERT_EQ(screen().fightDrag->aimWarrior, &fighter);
    }
    // Lifts the same finger 0 that dragReserveOnto() put down. Call it only after that, and before
    // the next drag.
    void letGo()
    {
        app.touch(0, TouchPhase::Ended, { 320, 480 });
        app.run(0.1);
    }
    // Fills mp and leaves a tenth of hp, so 1000 becomes 100. The fields are written directly,
    // which is why refreshHp() has to follow.
    static void endanger(Warrior& hero)
    {
        hero.mp = hero.mpMax;
        hero.hp = hero.hpMax / 10;
        hero.refreshHp();
    }
};

// The same enemy as kMonster, with a rage buff from the start.
constexpr const char* kRaging = R"({"id": "W001", "lv": 10, "buffs": {"rage": {"t": 180, "vl": [0, 0]}}})";
constexpr const char* kMonster = R"({"id": "W001", "lv": 10})";

}

TEST_F(BattleLesson, endsADragWithoutJudgingIt)
{
    teach("_SHOWN", R"([[{"mask": {"x": 570, "y": 835, "yy": 100, "r": 62}}]])");
    teach("_KEEP", R"([[{"mask": {"keep": 1, "free": 0}}]])");
    begin(against(kMonster));
    dragReserveOnto(*fight().team1List[0]);
    // This lesson has no "keep", so it pauses the battle and takes the reserve out of the player's
    // hand, although the finger is still down.
    ASSERT_TRUE(fight().startFightGuide("SHOWN"));
    EXPECT_TRUE(tutorial().isGuide());
    EXPECT_FALSE(screen().fightDrag->src);
    // The finger goes up after the drag has been ended for it. That late touch must not set the
    // battle going under the lesson.
    letGo();
    EXPECT_FALSE(PanelFight::isPlay);
    tutorial().skipGuide();
    app.run(0.5);

    // One that lets the battle go on may end with the drag, while a hint is about to show.
    dragReserveOnto(*fight().team1List[0]);
    ASSERT_TRUE(fight().startFightGuide("KEEP"));
    EXPECT_TRUE(screen().fightDrag->src);
    // The hint is added by hand while the reserve is still held. It closes the "keep" lesson and
    // pauses the battle, and letting go afterwards must not undo the pause; the end of the test
    // makes that touch.
    GuideManager::instance().addMaskAndStory(json(R"({"mask": {"a": 0}})"));
    EXPECT_FALSE(tutorial().isGuide());
    EXPECT_FALSE(PanelFight::isPlay);
    letGo();
}

TEST_F(BattleLesson, pointsAtARagingEnemyWhenATapCounts)
{
    teach("_RAGE_1", R"([[{"mask": {"wr": {"id": "key", "team": 2}}, "key": "W001"}]])");
    begin(against(kRaging));
    const Ref<Warrior> enemy = fight().team2List[0];
    // Stops one ACT_MS short of the time at which the rage lesson is due, so that z can be changed
    // just before it comes.
    ASSERT_TRUE(
        app.runUntil([&] { return enemy->fightMs >= ModelFight::RAGE_GUIDE_MS - ModelFight::ACT_MS; }));
    enemy->z = 300;
    ASSERT_TRUE(app.runUntil([] { return tutorial().isGuide(); }));
    app.run(0.7);
    // The place is worked out anew, since the enemy may have moved during the 0.7 seconds. The tap
    // has to do two things: end the lesson and start the rage game, which shows as a rageMS other
    // than 0.
    app.tap(middleOf(*enemy));
    EXPECT_FALSE(tutorial().isGuide());
    EXPECT_TRUE(app.runUntil([] { return fight().rageMS != 0; }, 2));
}

TEST_F(BattleLesson, pointsAtNoDragonThatNobodyCanCall)
{
    userModel().attrs.set("dragon", json(R"({"D01": []})"));
    teach("_DRAGON_1", R"([[{"mask": {"x": 570, "y": 835, "yy": 100, "r": 62}}]])");
    // One enemy and four more, each after a comma, make five in each wave.
    String five = kMonster;
    for (int more = 0; more < 4; ++more)
        five += String(",") + kMonster;
    begin(against(five));
    const auto killAll = [] {
        for (const auto& enemy : fight().getTeamList(2))
            enemy->dead();
    };
    // All five enemies of the first wave die at once, yet no lesson may have come by the time the
    // second wave fights.
    killAll();
    EXPECT_TRUE(app.runUntil([] { return fight().currentScene == 1 && fight().isFight; }, 10));
    EXPECT_FALSE(tutorial().isGuide());
    // Now a single death, with four enemies still standing, brings the lesson within two seconds.
    // Tapping D01 then has to count as a call, which dragonNum shows.
    fight().team2List[0]->dead();
    EXPECT_TRUE(app.runUntil([] { return tutorial().isGuide(); }, 2));
    app.run(0.7);
    tapName("D01");
    EXPECT_TRUE(app.runUntil([] { return fight().dragonNum > 0; }, 2));
}

TEST_F(BattleLesson, waitsForTheBossToEnter)
{
    teach("", R"([[[0.5, {"mask": {"x": 320, "y": 480, "w": 60, "h": 60}}]]])");
    begin(against(R"({"id": "W101", "lv": 10, "boss": 1})"));
    // Touches are blocked while the boss enters. The lesson may only appear once they are allowed
    // again, or the player could not answer it.
    EXPECT_FALSE(screen().touchable());
    ASSERT_TRUE(app.runUntil([] { return tutorial().isGuide(); }));
    EXPECT_TRUE(screen().touchable());
}

TEST_F(BattleLesson, mayLetTheBattleGoOn)
{
    const char* const steps[] { R"({"mask": {"keep": 1, "t": 2}})",
        R"({"story": {"id": 20045, "sp": {"id": "A900", "t": 1}}, "mask": {"t": 2}})" };
    for (const char* const step : steps) {
        SCOPED_TRACE(step);
        teach("", String("[[[1, ") + step + "]]]");
        // Both rounds teach under the same key, so the first would count as done and the second
        // would not be shown.
        tutorial().clearDoneGuide();
        begin(against(kMonster));
        ASSERT_TRUE(app.runUntil([] { return tutorial().isGuide(); }));
        app.run(0.1);
        EXPECT_TRUE(PanelFight::isPlay);
        ASSERT_TRUE(app.runUntil([this] { return app.findName("step"); }, 2));
        // Nobody touches anything: the "t" of 2 has to end the lesson by itself, and three seconds
        // leave some room for it.
        EXPECT_TRUE(app.runUntil([] { return !tutorial().isGuide(); }, 3));
        EXPECT_TRUE(PanelFight::isPlay);
    }
}

TEST_F(BattleLesson, hintsAtAHeroInDangerAndEndsNoDrag)
{
    userModel().attrs["guide"].set("A", 5);
    begin(against(kMonster, ModelPVE::NORMAL));
    const Ref<Warrior> hero = fight().team1List[0], reserve = fight().bench1List[0];
    hero->mp = hero->mpMax;
    ASSERT_TRUE(app.runUntil([&] { return hero->mpWarnType == 2; }));
    // True if the danger made the battle pause, which is how the hint shows itself here.
    const auto isPausedFor = [this](Warrior& unit) {
        endanger(unit);
        app.run(0.2);
        return !PanelFight::isPlay;
    };
    EXPECT_FALSE(isPausedFor(*reserve)) << "Who rests cannot be tapped.";
    dragReserveOnto(*hero);
    EXPECT_FALSE(isPausedFor(*hero));
    // Ends the drag without lifting the finger, so that the hint is no longer held back by it.
    screen().fightDrag->clearScene();
    // Twice, because a hint that was cleared has to come again when the hero is in danger again.
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(isPausedFor(*hero));
        GuideManager::instance().clear();
    }
    // The hero dies before the app takes another step, so the danger is noticed, if at all, when
    // it is too late for a hint.
    endanger(*hero);
    hero->dead();
    app.run(0.2);
    EXPECT_TRUE(PanelFight::isPlay) << "Nobody is left to tap.";
}

TEST_F(BattleLesson, doesNotComeBackOnAStageWithStars)
{
    // The scores are those of the big stages only: C1003, C1006, C1004, C1007 and C1008.
    userModel().attrs["combat_info"].set("B01", json(R"({"0": {"score": [3, 0, 0, 2, 0]}})"));
    // C1006 is second in that list and has a score of 0, so it still teaches. C1007 is fourth and
    // has 2, so it does not.
    for (const auto& [stage, isTaught] : { std::pair("C1006", true), { "C1007", false } }) {
        const Ref<FightData> battle = against(kMonster, ModelPVE::NORMAL);
        battle->id = stage;
        begin(battle);
        EXPECT_EQ(fight().canGuide, isTaught) << stage;
    }
}

TEST_F(BattleLesson, isOverOnceItsStageIsWon)
{
    // The second step waits at 60, far beyond what the test plays, so the lesson as a whole is not
    // finished. Only the victory can keep it from coming back.
    teach("", R"([[[0.5, {"mask": {"keep": 1, "t": 1}}], [60, {"mask": {"a": 0}}]]])");
    for (const bool isWon : { false, true }) {
        begin(against(kMonster));
        EXPECT_TRUE(app.runUntil([] { return tutorial().isGuide(); }, 5)) << "Nobody has won yet.";
        // The first round leaves the battle unwon and skips this loop. The second has to clear
        // both waves, 0 and 1, and waits for each to fight before killing it.
        for (int wave = 0; wave < 2 && isWon; ++wave) {
            ASSERT_TRUE(app.runUntil([&] { return fight().currentScene == wave && fight().isFight; }));
            for (const auto& enemy : fight().getTeamList(2))
                enemy->dead();
        }
    }
    begin(against(kMonster));
    EXPECT_FALSE(app.runUntil([] { return tutorial().isGuide(); }, 5));
}

TEST_F(BattleLesson, theRageGameThatItTeachesEnds)
{
    teach("_RAGE_2", R"([[{"mask": {"free": 0}}]])");
    begin(against(kRaging));
    app.run(3);
    // Starts the rage game directly instead of tapping the enemy.
    ASSERT_TRUE(fight().team2List[0]->checkRage());
    ASSERT_TRUE(app.runUntil([] { return tutorial().isGuide(); }));
    const Ref<Warrior> enemy = fight().team2List[0];
    const auto stroke = [this] {
        screen().fightDrag->injuredRageWarrior(0);
        app.run(0.15);
    };
    // 25 strokes of 0.15 seconds take 3.75 seconds, during which the time of the rage game has to
    // stand still at kHeld.
    for (int count = 0; count < 25; ++count)
        stroke();
    EXPECT_EQ(fight().rageMS, kHeld) << "until the enemy is down";
    EXPECT_TRUE(enemy->warriorSpr()->body()->isPlaying());
    // With 2 hp left the next stroke kills, and only then may the rage game run out.
    enemy->hp = 2;
    stroke();
    EXPECT_TRUE(app.runUntil([] { return fight().rageMS == 0; }, 10));
    EXPECT_LE(enemy->hp, 0);
}
