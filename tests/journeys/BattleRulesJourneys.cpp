/*
 * Checks the rules of the battle itself, down to single ticks of 50 milliseconds. A test describes
 * its waves, begins the battle, and then steps in by hand: it kills units, fills their energy or
 * sets the clock, and counts the ticks until something holds. The units get so much health that
 * the outcome depends on these interventions and not on the fighting. Everything goes through the
 * one running battle, so a second begin() replaces it, and references to units taken before then
 * belong to the old one. Results arrive in the shared result value once a battle is over.
 */
#include "game/data/ModelUser.h"
#include "game/utils/Random.h"
#include "game/view/control/C_TextPop.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/file/Assets.h"
#include "tests/journeys/Battlefield.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

// Units that nobody can kill in time; the tests do it for them.
class BattleRules : public Battlefield {
protected:
    // What follows a unit's id goes into its entry.
    static Value rows(std::initializer_list<const char*> front, std::initializer_list<const char*> bench = {})
    {
        const Value both = Value::list({ Value::list(), Value::list() });
        for (const auto& [index, units] : { std::pair(0, front), std::pair(1, bench) })
            for (const String unit : units)
                both[index].push(
                    json(R"({"lv": 10, "id": ")" + unit.substr(0, 4) + "\"" + unit.substr(4) + "}"));
        return both;
    }
    // Each wave is a list of map, enemies and own units, in this order, with the same own units in
    // all waves. The extra JSON supplies fields of the stage itself, such as a seed. The health
    // added to everybody is what keeps units standing until a test ends them.
    static Value stage(const Value& own, std::initializer_list<Value> waves, const char* more = "{}")
    {
        const Value stage = json(more), entries = Value::list();
        for (const Value& enemies : waves)
            entries.push(Value::list({ "M01", enemies, own }));
        stage.set("line", entries);
        stage.set("extra_all", json(R"({"add": {"hp0": 100000}})"));
        return stage;
    }
    void beginDuel(int mode = ModelPVE::FIGHT)
    {
        begin(describe(stage(rows({ "A001" }), { rows({ "W001" }) }), mode));
    }

    // Frames can bring several ticks at high speed, so the battle may stand a little past the
    // wanted tick.
    void runToTick(int tick)
    {
        ASSERT_TRUE(app.runUntil([tick] { return fight().actionNum >= tick; }, 120));
    }
    // How many ticks pass, frozen ones too.
    int ticksUntil(const std::function<bool()>& condition)
    {
        int ticks = 0;
        bool isMet = false;
        // Keeps the battle alive for the last lines, where the callback must be removed because it
        // refers to local variables.
        const Ref<CommandFight> running(&fight());
        running->onTick = [&] {
            ticks += !isMet;
            isMet = isMet || condition();
        };
        EXPECT_TRUE(app.runUntil([&] { return isMet; }, 200));
        running->onTick = {};
        return ticks;
    }
    // Takes effect at once, between two frames, so what a death sets off can be checked right
    // after the call.
    void kill(int team)
    {
        for (const auto& unit : fight().getTeamList(team))
            unit->dead();
    }
    // The wave number alone is not enough: it may change while the units are still walking in.
    bool waitForWave(int wave)
    {
        return app.runUntil([wave] { return fight().currentScene == wave && fight().isFight; });
    }
    // The text form keeps the order of the keys, so comparing it checks that order as well.
    String awaitResult()
    {
        EXPECT_TRUE(app.runUntil([this] { return result.toBool(); }));
        return writeJson(result);
    }
    static void setSpeed(double speed) { PanelFight::lockFps = speed; }
    static std::vector<String> ids(const WarriorList& units)
    {
        std::vector<String> names;
        for (const auto& unit : units)
            names.push_back(unit->id());
        return names;
    }
    // Until the rage game waits for the first swipe.
    Ref<Warrior> openRage()
    {
        begin(describe(stage(
            rows({ "A001" }), { rows({ R"(W001, "buffs": {"rage": {"t": 180, "vl": [0, 0]}})", "W002" }) })));
        runToTick(40);
        const Ref<Warrior> target(CommandFight::getWarrior("W001", fight().team2List));
        EXPECT_TRUE(target->checkRage());
        EXPECT_TRUE(app.runUntil([] { return fight().rageMS == ModelFight::INJURED_RAGE_MS; }));
        return target;
    }
    // The pause lets frames pass between two cuts, so that they count as separate ones.
    void swipe(int times)
    {
        for (int count = 0; count < times; ++count) {
            screen().fightDrag->injuredRageWarrior(0);
            app.run(0.15);
        }
    }
};

}

TEST_F(BattleRules, framesBecomeTicksByTheSpeed)
{
    beginDuel();
    std::vector<int> ticks;
    // The remainder of a started tick is cleared along with the counter, or the pattern would
    // depend on what ran before.
    fight().extraMS = fight().actionNum = 0;
    for (int frame = 0; frame < 25; ++frame) {
        const int before = fight().actionNum;
        app.step();
        ticks.push_back(fight().actionNum - before);
    }
    // The numbers fit frames of 33 milliseconds: times 1.3 and cut to whole ones that is 42. The
    // sums are 42, 84, 76, 68, 60, 52 and 44, each time less the 50 of a tick, so the first and
    // seventh frame bring none.
    EXPECT_THAT(std::vector(ticks.begin(), ticks.begin() + 7), ElementsAre(0, 1, 1, 1, 1, 1, 0));
    EXPECT_EQ(fight().actionNum, 21);

    // Ten seconds are 300 such frames. At 1.3 they give 300 x 42 / 50 = 252 ticks, at 1.0 300 x 33
    // / 50 = 198, and at 5.0 300 x 165 / 50 = 990.
    for (const auto& [speed, expected] : { std::pair(1.3, 252), std::pair(1.0, 198), std::pair(5.0, 990) }) {
        setSpeed(speed);
        fight().extraMS = fight().actionNum = 0;
        app.run(10);
        EXPECT_EQ(fight().actionNum, expected) << speed;
    }
}

TEST_F(BattleRules, allWavesShareOneClock)
{
    begin(describe(
        stage(rows({ "A001" }), { rows({ "W001" }), rows({}), rows({ "W002" }) }), ModelPVE::NORMAL));
    EXPECT_EQ(fight().sceneMS, 150'000);
    runToTick(20);
    kill(2);
    // Taken after the kill: the way to the next wave and the empty wave must not use up time.
    const int left = fight().sceneMS;
    ASSERT_TRUE(waitForWave(2)); // The empty one ends at once.
    EXPECT_EQ(fight().sceneMS, left);

    fight().sceneMS = 1020; // It never is a whole second.
    // After 20 ticks 20 milliseconds are left, so it takes the 21st to use them up. Both sides
    // still have a unit standing, and the result is sign 2 without stars.
    EXPECT_EQ(ticksUntil([] { return fight().winner == CommandFight::kTimeOut; }), 21);
    EXPECT_EQ(fight().getTeamAliveNum(), 2);
    EXPECT_THAT(awaitResult(), testing::EndsWith(R"("sign":2,"score":0})"));
}

TEST_F(BattleRules, theNextWavesMapIsDecodedOnTheWayThere)
{
    const Value battle = stage(rows({ "A001" }), { rows({ "W001" }), rows({ "W002" }) });
    // Changes the map of the second wave only, so the texture cannot be wanted before the first is
    // over.
    battle["line"][1].set(0, "-M05");
    gameModel().assetManager->removeTexture("map_kiln_far"); // The battle before may have shown it.
    begin(describe(battle));
    const auto isReady = [] { return gameModel().assetManager->hasTexture("map_kiln_far"); };
    EXPECT_FALSE(isReady());
    kill(2);
    ASSERT_TRUE(app.runUntil([] { return fight().sceneType == CommandFight::kWalkingOn; }));
    EXPECT_TRUE(isReady());
}

TEST_F(BattleRules, starsCountTheFallen)
{
    model<ModelPVE>().battleId = "B02";
    model<ModelPVE>().select = json(R"({"index": 3})");
    // Three stars less one for each fallen hero. With two down, the third hero and the reserve
    // keep the side alive, so the battle can still be won.
    for (const auto& [fallen, score] : { std::pair(0, "3"), std::pair(1, "2"), std::pair(2, "1") }) {
        begin(describe(
            stage(rows({ "A001", "A002", "A003" }, { "A004" }), { rows({ "W001" }) }), ModelPVE::NORMAL));
        for (int index = 0; index < fallen; ++index)
            fight().init1List[index]->dead();
        kill(2);
        EXPECT_EQ(awaitResult(), R"({"bid":"B02","index":3,"sign":1,"score":)" + String(score) + "}");
    }

    begin(describe(stage(rows({ "A001", "A002" }), { rows({ "W001" }) }), ModelPVE::NORMAL));
    fight().team1List[0]->dead();
    screen().fightPop->pause();
    tapName("replay");
    // The replay sets up new units; waiting for health above 0 makes sure that the dead hero of
    // the first try is no longer the one in the list.
    ASSERT_TRUE(app.runUntil([] { return fight().isFight && fight().init1List[0]->hp > 0; }));
    kill(2);
    EXPECT_EQ(awaitResult(), R"({"bid":"B02","index":3,"sign":1,"score":3})") << "It was fought anew.";

    beginDuel(ModelPVE::NORMAL);
    // When both sides are down in the same moment, the player has not won: sign and score are 0.
    fight().team1List[0]->hp = fight().team2List[0]->hp = 0;
    EXPECT_TRUE(fight().checkEnd());
    EXPECT_EQ(awaitResult(), R"({"bid":"B02","index":3,"sign":0,"score":0})");
}

TEST_F(BattleRules, theFallenStayAwayFromLaterWaves)
{
    begin(describe(stage(rows({ "A001", "A002" }), { rows({ "W001" }, { "W003" }), rows({ "W002" }) })));
    const Ref<Warrior> fallen = fight().team1List[0];
    fallen->dead();
    kill(2);
    EXPECT_EQ(fight().team2List.size(), 1U); // A beaten side calls no reserve.
    ASSERT_TRUE(waitForWave(1));
    EXPECT_LT(fallen->hp, 0);
    // The dead hero stays in the lists with health below 0, and -1 shows that he was not made
    // ready to fight in the new wave.
    EXPECT_EQ(fallen->fightMs, -1);
}

TEST_F(BattleRules, hellTakesEverybodyWhenTimeIsUpAndReportsEachUnit)
{
    begin(describe(stage(rows({ "A001" }, { "A002" }), { rows({ "W001" }) }), ModelPVE::HELL));
    // Two ticks are left, so nobody dies by fighting. The health of 0 or less in the report comes
    // from the time running out, and the hero on the bench has to be in it too.
    fight().sceneMS = 100;
    awaitResult();
    EXPECT_EQ(result["sign"], 2);
    ASSERT_EQ(result["my_info"].size(), 2);
    EXPECT_EQ(result["my_info"][1]["id"], "A002");
    for (const Value& unit : { result["my_info"][0], result["my_info"][1], result["target_info"][0] }) {
        EXPECT_LE(unit["hpp"].toInt(), 0);
        EXPECT_EQ(unit["mpp"], 0);
    }
}

TEST_F(BattleRules, towerAndMineHearHowTheSurvivorsAre)
{
    // In the tower the victors draw breath first.
    for (const auto& [mode, fighterHpp] : { std::pair(ModelPVE::HELL, 600), { ModelPVE::GRAVEORE, 500 } }) {
        begin(describe(stage(rows({ "A001" }, { "A002" }), { rows({ "W001" }) }), mode));
        for (const auto& unit : fight().init1List) {
            // The health gained by a rest is set to a tenth of the maximum. In the tower the
            // fighter goes from 500 to 600 per mille, while the reserve stays at 500; in the mine
            // neither gains.
            unit->initAttrs.hp1 = unit->hpMax / 10;
            // Changed base values count only after this call, and it has to come before health and
            // energy are set.
            unit->readyFinalAttrs();
            unit->hp = unit->hpMax / 2;
            unit->mp = unit->mpMax / 4;
        }
        kill(2);
        awaitResult();
        EXPECT_EQ(result["my_info"][0]["hpp"], fighterHpp);
        EXPECT_EQ(result["my_info"][1]["hpp"], 500);
        EXPECT_EQ(result["my_info"][1]["mpp"], 250);
        EXPECT_LE(result["target_info"][0]["hpp"].toInt(), 0);
    }
}

TEST_F(BattleRules, theBenchRestsEverySecondAndAllOfUsBetweenTheWaves)
{
    begin(describe(stage(rows({ "A001" }, { "A002" }), { rows({ "W001" }, { "W003" }), rows({ "W002" }) })));
    runToTick(25);
    const Ref<Warrior> fighter = fight().team1List[0], reserve = fight().bench1List[0],
                       enemyReserve = fight().bench2List[0];
    // Round figures for all three, so that a gain can be read off directly. They are set between
    // two rests of the bench.
    for (const auto& unit : { fighter, reserve, enemyReserve }) {
        unit->initAttrs.hp1 = 1000;
        unit->initAttrs.mp1 = 500;
        unit->readyFinalAttrs();
        unit->hp = 5000;
        unit->mp = 0;
    }
    runToTick(45);
    // One rest lies between ticks 25 and 45. It brings the reserve 120 of the 1000 health and 70
    // of the 500 energy; the enemy's reserve gets nothing.
    EXPECT_EQ(reserve->hp, 5120);
    EXPECT_EQ(reserve->mp, 70);
    EXPECT_EQ(enemyReserve->hp, 5000);
    fighter->hp = 5000;
    fighter->mp = 0;
    kill(2);
    ASSERT_TRUE(app.runUntil([] { return fight().sceneType == 2; }));
    // Between the waves fighter and reserve get the full amounts: 5000 + 1000 for the fighter,
    // 5120 + 1000 for the reserve, and 500 energy on top of 0 and 70.
    EXPECT_EQ(fighter->hp, 6000);
    EXPECT_EQ(fighter->mp, 500);
    EXPECT_EQ(reserve->hp, 6120);
    EXPECT_EQ(reserve->mp, 570);
}

TEST_F(BattleRules, aSwapFreezesTheBattleAndRestsTheOneWhoLeft)
{
    begin(describe(stage(rows({ "A001" }, { "A002", "A003" }), { rows({ "W001" }) })));
    const Ref<Warrior> leaving = fight().team1List[0], coming = fight().bench1List[0];
    // Nobody can be swapped in during the first 5 seconds, which are 100 ticks.
    EXPECT_EQ(ticksUntil([&] { return coming->swapCDMS() == 0; }), 100);

    runToTick(101);
    coming->hp = coming->hpMax / 2 + 30; // Between 500 and 501 per mille.
    // Puts the leaving hero in the middle of a skill, which the swap has to break off.
    leaving->currSkillStep = leaving->skillList[0]->getInitStep(0);
    fight().addSwapWarrior(*coming, *leaving);
    ticksUntil([] { return fight().swapMS > 0; });
    EXPECT_FALSE(leaving->currSkillStep);
    // The keys of this constant are names of buffs, and the newcomer has to get each one.
    for (const String& boost : systemConstant("fight_swap").keys())
        EXPECT_TRUE(coming->hasBuff(*Buff::typeOf(boost))) << boost;
    // The one who left goes to the front of the bench. Reserves are called from the back, so he is
    // the last to return by himself.
    EXPECT_THAT(ids(fight().getTeamList(1, true)), ElementsAre("A002", "A001", "A003"));
    // The share of health is carried over in whole per mille and rounded up, so a bit over 500
    // becomes 501.
    EXPECT_NEAR(coming->hpRate(), 0.501, 0.0001);
    EXPECT_EQ(leaving->swapCDMS(), 10'000);
    const int clock = fight().sceneMS;
    // The clock stands still for 30 ticks and moves on with the 31st.
    EXPECT_EQ(ticksUntil([&] { return fight().sceneMS != clock; }), 31);

    coming->dead(); // The last of the bench would step in, but for the last fighter nobody does.
    EXPECT_EQ(fight().winner, 2);
}

TEST_F(BattleRules, theLastReserveStepsInForTheFallen)
{
    begin(describe(stage(rows({ "A001", "A004" }, { "A002", "A003" }), { rows({ "W001" }) })));
    fight().team1List[0]->dead();
    // The reserve at the back of the list steps in, and the others keep their places.
    EXPECT_EQ(fight().team1List.back()->id(), "A003");
    EXPECT_THAT(ids(fight().bench1List), ElementsAre("A002"));
}

TEST_F(BattleRules, theExtraHeroJoinsOnTimeAndMakesUpForAStar)
{
    begin(describe(stage(rows({ "A001", "A002" }), { rows({ "W001" }) },
        R"({"extra_avatar": {"a": {"id": "A005", "lv": 10}, "scene": 0, "t": 3}})")));
    // Three seconds are 60 ticks, and the hero joins with the next one.
    EXPECT_EQ(ticksUntil([] { return fight().extraAvatar != nullptr; }), 61);
    fight().init1List[0]->dead();
    // One of the two heroes has fallen, which alone would leave two stars.
    EXPECT_EQ(fight().getEndStar(), 3);

    begin(describe(stage(rows({ "A001" }, { "A005" }), { rows({ "W001" }) },
        R"({"extra_avatar": {"a": {"id": "A005", "lv": 10}, "scene": 0, "t": 3}})")));
    runToTick(70);
    EXPECT_TRUE(fight().extraAvatar) << "Beside the player's own one.";
}

TEST_F(BattleRules, anEnemyTransformsOnce)
{
    const auto beginWith = [this](const Value& enemies) {
        begin(describe(stage(rows({ "A001" }), { enemies })));
        runToTick(60);
    };
    // The first enemy changes once its health is at half, and the unit on the bench is the form it
    // takes. That one starts with 600 per mille of its health missing.
    beginWith(rows({ R"(W001, "turn": {"type": 1, "id": "A003", "hprate": 0.5, "hpp": 300, "mpp": 500})" },
        { R"(A003, "turn": {"type": 1}, "add": {"hpp": -600})" }));
    const Ref<Warrior> first = fight().team2List[0];
    // Leaves four tenths of the health, which is below the mark of 0.5.
    first->injured(first->hpMax * 6 / 10);
    app.run(0.6);
    see("flickers");
    const Value color = gameModel().cfg_Effect["fight_turn_bg_0"]["ec"];
    EXPECT_TRUE(std::ranges::any_of(app.findAll<ParticleSprite>(), [&color](const auto& effect) {
        return effect->attrs["ec"] == color && effect->particleCount() > 0;
    })) << "it glows";
    // While the change runs, the old figure stands still and the partner already waits in the same
    // place.
    EXPECT_FALSE(first->warriorSpr()->body()->isPlaying());
    EXPECT_EQ(fight().bench2List[0]->x, first->x);
    ticksUntil([] { return fight().swapMS == 0; });
    app.run(0.5);
    see("transformed");
    EXPECT_THAT(ids(fight().getTeamList(2, true)), ElementsAre("A003", "W001"));
    EXPECT_FALSE(first->canTurn());
    // 0.4 and the 300 per mille of the change make 0.7, and the energy is the 500 per mille given
    // with it.
    EXPECT_NEAR(fight().team2List[0]->hpRate(), 0.7, 0.01);
    EXPECT_NEAR(fight().team2List[0]->mpRate(), 0.5, 0.01);
    EXPECT_EQ(ModelFight::BLACK_RATE, 0.5);

    // The last of its side has lost before its partner can come.
    beginWith(rows(
        { R"(W001, "turn": {"type": 1, "id": "W003", "hprate": 0})" }, { R"(W003, "turn": {"type": 1})" }));
    kill(2);
    app.run(8);
    EXPECT_EQ(fight().winner, 1);
    EXPECT_EQ(fight().getTeamAliveNum(2, false), 0);
}

TEST_F(BattleRules, aClearedLineRewardsItsSideAndSendsItsUnitsOn)
{
    // With scene 1 the three entries are not waves but lines fought at the same time. The own list
    // holds the hero of each line, hence index 2 for the third.
    begin(describe(stage(
        rows({ "A001" }), { rows({ "W001" }), rows({ "W002" }), rows({ "W003" }) }, R"({"scene": 1})")));
    EXPECT_EQ(fight().checkReline(2, 1), 0);
    fight().team2List[0]->dead();
    // A line is marked with the side that won it; 0 means it is still being fought.
    EXPECT_THAT(fight().lineWinnerList, ElementsAre(1, 0, 0));
    EXPECT_EQ(fight().checkReline(2, 1), 2);
    EXPECT_TRUE(fight().team1List[2]->hasBuff(Buff::STRONG));
    setSpeed(5);
    EXPECT_TRUE(app.runUntil([] { return fight().team1List[0]->line == 1; }));
    // The mark turns to -1 once the winners have left for the next line, so a line does not send
    // its units twice.
    EXPECT_THAT(fight().lineWinnerList, ElementsAre(-1, 0, 0));
}

TEST_F(BattleRules, ultimatesFreezeForTheLongestOfThemButNotThoseOfMonsters)
{
    begin(describe(stage(rows({ "A001", "A002", "A004" }), { rows({ "A003" }) })));
    // Fills the energy and tells whether the ultimate can be used now. It is called again in each
    // frame, since a unit may be busy at first.
    const auto charge = [](const Ref<Warrior>& unit) {
        unit->mp = unit->mpMax;
        return unit->getMpWarnType() == 2;
    };
    const WarriorList own = fight().team1List;
    // A single & on purpose: && would skip the second hero as long as the first is not ready, and
    // his energy would not be filled.
    ASSERT_TRUE(app.runUntil([&] { return charge(own[0]) & charge(own[1]); }));
    EXPECT_TRUE(own[0]->checkSuperSkill() && own[1]->checkSuperSkill());
    own[2]->dead();
    int casters = 0;
    const int ticks = ticksUntil([&] {
        // The largest number seen on the way, because the list is empty again when the freeze
        // ends.
        casters = std::max(casters, static_cast<int>(fight().superList.size()));
        return fight().superNum == 0;
    });
    EXPECT_EQ(casters, 2);
    // The two freezes overlap instead of adding up. The longer one decides, divided by the 50
    // milliseconds of a tick.
    EXPECT_EQ(ticks, std::max(own[0]->getQuietTime(), own[1]->getQuietTime()) / 50);
    EXPECT_EQ(own[2]->warriorSpr()->body()->timeScale(), 1) << "it goes on falling";

    const Ref<Warrior> enemy = fight().team2List[0];
    ASSERT_TRUE(app.runUntil([&] { return charge(enemy); }));
    // The drop in energy shows that the enemy did use its ultimate, so the missing freeze is not
    // just a cast that has not come yet.
    ticksUntil([&] { return enemy->mp < enemy->mpMax; });
    EXPECT_EQ(fight().superNum, 0);
}

TEST_F(BattleRules, inTheArenaBothSidesUltimatesFreezeAndWaitForEachOther)
{
    // The arena mode is what makes the enemy's side count as players here.
    begin(describe(stage(rows({ "A001" }), { rows({ "A003" }) }), ModelPVE::PVP));
    const Ref<Warrior> own = fight().team1List[0], rival = fight().team2List[0];
    ASSERT_TRUE(app.runUntil([&] {
        own->mp = own->mpMax;
        rival->mp = rival->mpMax;
        return own->getMpWarnType() == 2 && rival->getMpWarnType() == 2;
    }));
    fight().readySuper(*own);
    fight().readySuper(*rival);
    std::set<String> casters;
    ticksUntil([&] {
        // Both were made ready at the same moment, yet at most one may be casting in each tick.
        // The set collects who had a turn.
        EXPECT_LE(fight().superList.size(), 1U);
        for (const auto& unit : fight().superList)
            casters.insert(unit->id());
        return casters.size() == 2;
    });
    EXPECT_GT(fight().superNum, 0);
}

TEST_F(BattleRules, everyFifthDeathOffersAnotherDragon)
{
    userModel().attrs.set("dragon", json(R"({"D01": [], "D02": []})"));
    const Value crowd = rows({ "W001", "W001", "W001", "W001", "W001", "W001" });
    // Two lines at the same time with six enemies each. Ten deaths leave two standing, so the
    // battle is not decided before the second dragon.
    begin(describe(stage(rows({ "A001" }), { crowd, crowd }, R"({"scene": 1})")));
    std::set<String> offered;
    for (const int first : { 0, 5 }) {
        const auto button
            = [this] { return app.findName("D01") ? app.findName("D01") : app.findName("D02"); };
        for (int index = first; index < first + 5; ++index) {
            EXPECT_FALSE(button());
            // Counting on from 5 works because the fallen keep their places in the list.
            fight().team2List[index]->dead();
        }
        ASSERT_TRUE(button());
        // The first offer may be either of the two, so the names are collected; the second has to
        // be the other one.
        offered.insert(button()->name);
        app.run(1);
        tap(*button());
        EXPECT_GT(fight().dragonNum, 0);
        see("dragon");
        ticksUntil([] { return fight().dragonNum == 0; });
    }
    EXPECT_THAT(offered, ElementsAre("D01", "D02"));
    // With both dragons used, nothing is left to be offered.
    EXPECT_EQ(fight().mpList[0], -1);
}

TEST_F(BattleRules, theDeathThatDecidesAWaveCountsForTheDragon)
{
    userModel().attrs.set("dragon", json(R"({"D01": []})"));
    const Value five = rows({ "W001", "W001", "W001", "W001", "W001" });
    begin(describe(stage(rows({ "A001" }), { five, five })));
    // The fifth death also ends the wave. The count must carry over, so that the button is there
    // in the next one.
    kill(2);
    ASSERT_TRUE(waitForWave(1));
    app.run(1);
    tapName("D01");
    EXPECT_GT(fight().dragonNum, 0);
}

TEST_F(BattleRules, theRageGameRewardsByItsSwipes)
{
    // With a single possible reward its duration can be measured without regard to chance. It
    // lasts 10 seconds at most.
    systemConstant("fight_rage").clear();
    systemConstant("fight_rage").set("steel", json(R"({"t": 10, "vl": [1]})"));
    // Waits for the end of the game first, as the buff's time is counted from the moment the
    // battle runs again.
    const auto rewardTicks = [this] {
        EXPECT_TRUE(app.runUntil([] { return fight().rageMS == 0; }));
        return ticksUntil([] { return !fight().team1List[0]->hasBuff(Buff::STEEL); });
    };
    // One swipe earns 1 second, which is 20 ticks; twelve earn the full 10 seconds, which are 200.
    for (const auto& [swipes, ticks] : { std::pair(1, 20), std::pair(12, 200) }) {
        const Ref<Warrior> target = openRage();
        const int clock = fight().sceneMS;
        app.run(4);
        // The 4 seconds before have not touched the time to play, because it starts with the first
        // swipe.
        EXPECT_EQ(fight().rageMS, 3000);
        swipe(swipes);
        target->showPop("啊", 1);
        see("swiped");
        EXPECT_LT(target->hp, target->hpMax);
        const auto& cuts = screen().fightDrag->rageSprite->childrenView();
        EXPECT_TRUE(swipes == 1 || cuts.front()->x() != cuts.back()->x()) << "each cut lies elsewhere";
        ASSERT_TRUE(app.runUntil([] { return fight().rageMS == CommandFight::kRageClosing; }));
        app.run(1);
        see("burst");
        EXPECT_EQ(fight().sceneMS, clock);
        EXPECT_NEAR(rewardTicks(), ticks, 1);
        EXPECT_FALSE(target->hasBuff(Buff::RAGE));
        target->showPop("啊", 1);
        EXPECT_GT(target->textPop->childCount(), 0);
    }

    const Ref<Warrior> target = openRage();
    // The swipes themselves cannot kill: the enemy is left with 1. It dies when the game closes,
    // and the player then gets the full reward although he swiped once.
    target->hp = 2;
    swipe(1);
    EXPECT_EQ(target->hp, 1);
    EXPECT_NEAR(rewardTicks(), 200, 1);
    EXPECT_LT(target->hp, 0);
}

TEST_F(BattleRules, aPauseInTheRageGameDoesNotLockTheBattle)
{
    openRage();
    swipe(1);
    PanelFight::stop(); // As a tutorial step does.
    PanelFight::autoPlay();
    // A single further tick is enough to show that the freeze of the game has ended.
    runToTick(fight().actionNum + 1);
    EXPECT_TRUE(fight().canTouchDrag());
}

TEST_F(BattleRules, aTimedTutorialStepWaitsForItsTickUnlessTutorialsAreOff)
{
    // The step is meant for the first wave after 3 seconds, which is tick 60.
    gameModel().cfg_Guide.set("CTEST0", json(R"({"0": [[3, {"mask": {"a": 0.5}}]]})"));
    gameModel().cfg_SystemSimple.set("open_guide", 1);
    beginDuel();
    // Dragging is locked from the beginning, not just from the moment the step appears.
    EXPECT_FALSE(fight().canTouchDrag());
    ASSERT_TRUE(app.runUntil([] { return model<ModelGuide>().isGuide(); }));
    app.run(1);
    // A second later the battle still stands at the tick of the step.
    EXPECT_EQ(fight().actionNum, 60);
    model<ModelGuide>().nextGuide();
    runToTick(62);
    EXPECT_TRUE(fight().canTouchDrag());

    // The step is still configured; with tutorials off it must neither stop the battle nor lock
    // the dragging.
    gameModel().cfg_SystemSimple.set("open_guide", 0);
    beginDuel();
    runToTick(1);
    EXPECT_TRUE(fight().canTouchDrag());
}

TEST_F(BattleRules, aBossEntersAndGivesTheTouchesBack)
{
    const Value boss = rows({ R"(W101, "boss": 1)" });
    begin(describe(stage(rows({ "A001" }), { boss, boss, rows({ "W001" }) })));
    // Touches are taken away while the boss is on its way in, and the clock waits during the
    // warning.
    EXPECT_FALSE(screen().touchable());
    ASSERT_TRUE(app.runUntil([] { return fight().rageMS == kHeld; }));
    const int clock = fight().sceneMS;
    app.run(1);
    see("warning");
    EXPECT_EQ(fight().sceneMS, clock);
    ASSERT_TRUE(app.runUntil([] { return screen().touchable(); }));
    EXPECT_TRUE(fight().canTouchDrag());

    kill(2);
    ASSERT_TRUE(waitForWave(1));
    // The second boss dies before it could give the touches back itself, so the next wave has to
    // find them working.
    kill(2); // Before its entrance.
    ASSERT_TRUE(waitForWave(2));
    EXPECT_TRUE(screen().touchable());
    EXPECT_TRUE(fight().canTouchDrag());

    // The boss is the last of four. When the battle is held for its warning, its figure must
    // already be on the stage.
    begin(describe(stage(rows({ "A001" }), { rows({ "W101", "W101", "W101", R"(W101, "boss": 1)" }) })));
    ASSERT_TRUE(app.runUntil([] { return fight().rageMS == kHeld; }));
    EXPECT_TRUE(fight().team2List[3]->warriorSpr()->stage()) << "it comes last";
}

TEST_F(BattleRules, theLastEnemyIsBlownAway)
{
    const Ref<FightData> battle = describe(stage(rows({ "A001" }), { rows({ "A003" }) }), ModelPVE::PVP);
    battle->getLine(0, 0)["team2"][0].set("blowDead", 1);
    battle->getLine(0, 0)["team2"][0].set("blowRondom", -1);
    begin(battle);
    runToTick(60);
    // Counted before the ultimate, to see the layer for the effect come and go.
    const int layers = Stage::current()->childCount();
    const Ref<Warrior> caster = fight().team1List[0];
    ASSERT_TRUE(app.runUntil([&] {
        caster->mp = caster->mpMax;
        return fight().superNum > 0;
    }));
    // The enemy is killed in the middle of a freeze. That freeze has to end at once, and exactly
    // one layer is added for the enemy flying off.
    kill(2);
    EXPECT_EQ(fight().superNum, 0) << "its freeze darkens the battlefield";
    EXPECT_EQ(Stage::current()->childCount(), layers + 1);
    // One second and then quarters of a second, up to 3.75 seconds in all, or until the result is
    // there.
    for (int picture = 0; picture < 12 && !result; ++picture) {
        app.run(picture == 0 ? 1 : 0.25);
        see("blown");
    }
    awaitResult();
    EXPECT_EQ(result["sign"], 1);
    EXPECT_EQ(Stage::current()->childCount(), layers);
}

TEST_F(BattleRules, theFallenDropTheirLootAndTakeNothingFromTheFightsDraws)
{
    // Seven pieces in all. The waves get 890 x 7 / 2200 = 2 and 444 x 7 / 2200 = 1, both rounded
    // down, and the last one takes the remaining 4.
    model<ModelFight>().rewards = json(R"({"I0001": 4, "I0002": 3})");
    const Value pair = rows({ "W001", "W002" }, { R"(W003, "turn": {"type": 1})" });
    begin(describe(stage(rows({ "A001" }), { pair, pair, pair }, R"({"seed": 12345})"), ModelPVE::NORMAL));
    EXPECT_THAT(fight().sceneDropList, ElementsAre(2, 1, 4)); // 890 and 444 of 2200, times 7.
    // Sharing out the loot must not draw from the battle's random numbers, or the fight would run
    // differently with other rewards.
    EXPECT_EQ(Random::seed, 12345);
    kill(2);
    app.run(1.5);
    EXPECT_EQ(screen().fightUi->bagNum, 2);
    fight().replay(); // With an empty bag.
    for (int wave = 0; wave < 3; ++wave) {
        ASSERT_TRUE(waitForWave(wave));
        runToTick(20);
        kill(2);
    }
    app.run(3);
    // Five of the seven are collected.
    EXPECT_EQ(screen().fightUi->bagNum, 5) << "who rests on the bench keeps his";
}

TEST_F(BattleRules, theSameSeedAndTouchesGiveTheSameBattle)
{
    // Two waves with reserves, a boss and a dragon, so that many rules which draw random numbers
    // take part.
    const Value three = json(R"({"seed": 77, "extra_dragon": ["D01"], "line": [
        ["M01", [[{"id": "W003", "lv": 30, "rank": 6}, {"id": "A007", "lv": 30, "rank": 6}], [{"id": "W012", "lv": 30}]],
            [[{"id": "A001", "lv": 36, "rank": 6}, {"id": "A013", "lv": 36, "rank": 10}], [{"id": "A004", "lv": 36, "rank": 6}]]],
        ["M02", [[{"id": "W104", "lv": 28, "rank": 6, "boss": 2}, {"id": "W015", "lv": 30}], []]]]})");
    // Plays the battle with fixed touches and writes down each tick: the clock, the random seed,
    // and place, health and energy of all units, benches included. Two runs are equal only if they
    // agree in every one of these figures.
    const auto record = [&](bool isDrawn) {
        std::vector<String> log;
        // Set before waiting for the fight, so that the log begins with the very first ticks.
        fight().onTick = [&] {
            String line = std::to_string(fight().sceneMS) + " " + std::to_string(Random::seed);
            for (const auto& unit : fight().getTeamList(CommandFight::kAll, true))
                for (const double figure :
                    { unit->y, 0.0 + unit->x, 0.0 + unit->z, 0.0 + unit->hp, 0.0 + unit->mp })
                    line += " " + numberToText(figure);
            log.push_back(line);
        };
        EXPECT_TRUE(waitForFight());
        PanelFight::fpsLv = 3;
        for (int frame = 0; frame < 4000 && fight().winner == 0; ++frame) {
            // Touches are tied to frames, not to the state of the battle: a swap at frame 150, and
            // a finger that goes down at frames 0, 20, 40 and is lifted at 10, 30, 50.
            if (frame == 150)
                fight().addSwapWarrior(*fight().bench1List[0], *fight().team1List[0]);
            if (frame % 10 == 0)
                app.touch(
                    0, frame % 20 ? TouchPhase::Ended : TouchPhase::Began, { 100.0 + frame % 300, 560 });
            // Drawing must not have an influence on the battle, so one of the runs is drawn and
            // the others are not.
            if (isDrawn && frame % 50 == 0)
                app.capture();
            app.step();
        }
        // Lifts a finger that the loop may have left down, as it would reach into the next run.
        app.touch(0, TouchPhase::Ended, {});
        app.step();
        fight().onTick = {};
        return log;
    };
    // Only shown, not begun, because record() waits for the fight itself.
    show(describe(three));
    const std::vector<String> first = record(false);
    EXPECT_GT(first.size(), 500U);
    // The comparison is worth something only if the battle got as far as the second wave.
    EXPECT_EQ(fight().currentScene, 1);
    show(describe(three));
    EXPECT_TRUE(record(true) == first);

    begin(describe(three));
    app.run(12);
    // Starting over after 12 seconds must leave nothing behind, neither in the random seed nor in
    // the units.
    fight().replay();
    EXPECT_TRUE(record(false) == first);
}
