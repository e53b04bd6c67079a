/*
 * Pins down the rules of units, damage, buffs, projectiles and targets with small made-up units
 * whose numbers can be worked out by hand. A test calls enter or meet to start a battle, then
 * applies a step with hit, launches one with shoot, or calls the tick methods itself and counts
 * with ticksUntil. Configuration rows have to be set before the battle starts. A tick is 50 ms,
 * shares are in thousandths, and most ratings work as r / (r + a constant), which explains the
 * odd-looking inputs such as 65 or 195.
 */
#include "game/manager/EffectManager.h"
#include "game/utils/Random.h"
#include "game/view/layer/fight/unit/Bullet.h"
#include "tests/game/JsonText.h"
#include "tests/game/fight/BareBattle.h"

namespace {

// Units of level 10 with 1000 hit points, 1000 wide and 1300 high, that stand still until a test ticks them.
class Units : public BareBattle {
protected:
    using Records = std::vector<const char*>;

    // The first skill of W900 is its common attack, the second its ultimate. The third number of
    // "pl" is the reach, and a step is a delay in seconds with what it does. The other skills are
    // empty, so that tests can fill them.
    Units()
    {
        game.cfg_Warrior.set("W900", json(R"({"skills": ["ST00", "ST01", "ST02", "ST03", "ST04"]})"));
        game.cfg_Skill.set("ST00", json(R"({"pl": [0, 0, 1300], "step": [[0.3, {"ap01": 1}]]})"));
        game.cfg_Skill.set("ST01", json(R"({"step": [[0.5, {}], [0.3, {}], [1, null]]})"));
        for (const char* passive : { "ST02", "ST03", "ST04" })
            game.cfg_Skill.set(passive, json("{}"));
        // One with a job, who reaches farther.
        game.cfg_Warrior.set("W901", json(R"({"tl": [0, "j0"], "skills": ["ST05"]})"));
        // The reach of 5000 against 1300 is what decides the order of entering.
        game.cfg_Skill.set("ST05", json(R"({"pl": [0, 0, 5000], "step": [[0.3, {"ap01": 1}]]})"));
    }

    // Each record is laid over the defaults, so a test names just what differs. "{}" is the plain
    // unit.
    static Value team(const Records& records)
    {
        const Value list = Value::list();
        for (const char* record : records)
            list.push(
                Tools::coverObj(json(R"({"id": "W900", "lv": 10, "hp0": 1000, "hpp": 1000})"), json(record)));
        return list;
    }

    // As they enter.
    void enter(const Records& ours, const Records& theirs)
    {
        // Already in the form of a finished description, so setFightData takes it and no stage
        // extras come in.
        const Value line
            = Value::record({ { "map", "M01" }, { "team1", team(ours) }, { "team2", team(theirs) } });
        const auto battle = make<FightData>();
        battle->setFightData(Value::record({ { "id", "CTEST" }, { "type", ModelPVE::FIGHT }, { "seed", 1 },
            { "scene", Value::list({ Value::record({ { "line", Value::list({ line }) } }) }) } }));
        start(battle);
    }

    // Ours stand at 1000, theirs at 6000.
    void meet(const Records& ours = { "{}" }, const Records& theirs = { "{}", "{}" })
    {
        // Takes away the buffs of the entrance, since a unit that still waits cannot be hurt. All
        // units of a side then share one spot.
        enter(ours, theirs);
        for (const auto& unit : fight().getTeamList()) {
            unit->removeBuff(Buff::ENTER);
            unit->removeBuff(Buff::MOVE);
            unit->setPos(0, unit->team == 1 ? 1000 : 6000, 0);
        }
    }

    // Refers to a unit of the running battle. After another enter or meet it has to be asked for
    // again.
    Warrior& own(int index = 0) { return *fight().team1List.at(index); }
    Warrior& foe(int index = 0) { return *fight().team2List.at(index); }
    // Hit points may fall below 0, so for the dead this can be more than they had.
    static int lost(const Warrior& unit) { return unit.hpMax - unit.hp; }

    // What the first enemy loses by a hit of that step.
    int hit(const char* step)
    {
        // Calls beHit directly: no flight and no delay. Tests of dodging go through addHit or
        // checkMiss instead.
        const int before = foe().hp;
        foe().beHit(BulletAttributes(own(), json(step)));
        return before - foe().hp;
    }

    Ref<Bullet> shoot(const char* step, Warrior& target)
    {
        // The bullet is not added to the battle, so it moves when the test ticks it. Without a
        // speed "bs" it has already struck when this returns, unless the step has a delay.
        return make<Bullet>(
            own(), target, Tools::coverObj(json(R"({"team": 2, "range": 15000})"), json(step)));
    }

    static int ticksUntil(const std::function<bool()>& isDone, const std::function<void()>& tick)
    {
        // Looks before each tick, so something already true gives 0. A result of 1000 means that
        // it did not happen.
        int ticks = 0;
        for (; !isDone() && ticks < 1000; ++ticks)
            tick();
        return ticks;
    }
    static int fly(const Ref<Bullet>& bullet)
    {
        return ticksUntil([&] { return bullet->isSpent(); }, [&] { bullet->checkAction(); });
    }
};

// The unit

TEST_F(Units, enterAtTheirEndOfTheLineEachAtItsOwnDepth)
{
    // Places alternate between the two sides of the middle. The one with rage and the boss stand
    // 50 farther out than others at their place: 210 + 50 = 260 and -180 - 50 = -230. Half a width
    // of 500 keeps each side inside its end of the 15000 long line.
    enter({ "{}", "{}", "{}", "{}", "{}" },
        { "{}", R"({"buffs": {"rage": {"vl": [0, 0]}}})", R"({"boss": 99})" });
    const int depths[] = { 0, 210, -180, 230, -160 };
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(own(i).y, depths[i]) << i;
    EXPECT_EQ(foe(1).y, 260);
    EXPECT_EQ(foe(2).y, -230);
    EXPECT_EQ(own().x, 500);
    EXPECT_EQ(foe().x, 14500);
    EXPECT_EQ(own().actionCdMs(), 1667);
    EXPECT_TRUE(own(1).isInvincible()) << "while it waits for its turn";
}

TEST_F(Units, whoReachesLeastEntersFirst)
{
    // The one with the longer reach is named first, to show that the order in the team does not
    // decide.
    enter({ R"({"id": "W901"})", "{}" }, { "{}" });
    EXPECT_GT(own(0).enterTime, own(1).enterTime);
}

TEST_F(Units, rankUnlocksSkillsAndQuickensThePace)
{
    meet({ R"({"rank": 2})", R"({"rank": 6})" });
    EXPECT_EQ(own(0).skillList.size(), 3u);
    EXPECT_EQ(own(0).getQuietTime(), 800);
    // The pace closes a fifth of the gap to its goal at each call: from 1 towards 1.12 that is
    // 0.024, then a fifth of the remaining 0.096. The calls therefore depend on their order.
    EXPECT_NEAR(own(1).updateRate(), 1.024, 1e-9);
    EXPECT_NEAR(own(1).updateRate(), 1.0432, 1e-9);
    // An equal slow and fast cancel out, so after many calls the pace settles at the same 1.12.
    own(1).addBuffs(json(R"({"slow": {"vl": [500]}, "fast": {"vl": [500]}})"));
    for (int tick = 0; tick < 100; ++tick)
        own(1).updateRate();
    EXPECT_NEAR(own(1).lastRate, 1.12, 1e-6);
}

TEST_F(Units, cooldownsRunSlowerInACrowd)
{
    // Five on a side lose 30 ms of their wait in a tick, a single one the full 50.
    meet({ "{}", "{}", "{}", "{}", "{}" }, { "{}" });
    own().cooldown();
    foe().cooldown();
    EXPECT_EQ(own().actionCdMs(), 1667 - 30);
    EXPECT_EQ(foe().actionCdMs(), 1667 - 50);
}

TEST_F(Units, walkUntilAnEnemyIsInRangeAndStrikeAfterTheWindUp)
{
    meet({ R"({"ap0": 100})" });
    // The enemy's edge is at 5500, so the place must lie beyond 4200. After 213 steps it is 4195,
    // after 214 it is 4210.
    ticksUntil([&] { return own().currSkillStep.has_value(); }, [&] { own().checkAction(); });
    EXPECT_EQ(own().x, 4210) << "the first step of 15 that brings the enemy's edge within 1300";
    // The wind-up of 0.3 seconds is six ticks of 50 ms.
    EXPECT_EQ(ticksUntil([&] { return lost(foe()) > 0; }, [&] { own().checkAction(); }), 6);
    EXPECT_EQ(own().mp, 120) << "a twentieth of 1200 at the start, and one at the end";
}

TEST_F(Units, aBlowLiftsThemAndTheyFallInSixTicks)
{
    meet();
    foe().blow(400);
    EXPECT_EQ(foe().z, 320);
    EXPECT_FALSE(foe().canAction());
    // The rise shrinks by 40 a tick: +24, -16, -56, -96, -136. The sixth would go below the ground
    // and stops at 0.
    for (const int height : { 344, 328, 272, 176, 40, 0 })
        EXPECT_EQ(foe().fall(), height);
}

TEST_F(Units, oneWithoutARowIsReportedAndLeftOut)
{
    // The missing row must cost just that unit: the other enemy still takes part.
    enter({ "{}" }, { R"({"id": "W899"})", "{}" });
    EXPECT_EQ(fight().team2List.size(), 1u);
    const auto& notices = EffectManager::instance().notices();
    EXPECT_TRUE(
        std::ranges::any_of(notices, [](const auto& notice) { return notice.info == "战士W899缺配置"; }));
}

TEST_F(Units, dieOnceAndRewardTheKillerOnce)
{
    // There is a second enemy, so the battle goes on after the first one dies.
    meet();
    hit(R"({"cuthp": 5000})");
    hit(R"({"cuthp": 5000, "blow": 400, "mov": -300})"); // It does not get up again.
    // A third death of the same unit. A single kill is worth 240, a fifth of 1200, so a repeated
    // reward would show in the killer's energy.
    foe().dead(&own());
    EXPECT_LT(foe().hp, 0);
    EXPECT_EQ(foe().fightMs, -1);
    EXPECT_EQ(foe().x, 6700);
    EXPECT_EQ(foe().z, 320);
    EXPECT_EQ(own().mp, 240);
}

TEST_F(Units, aGiantAtItsLastHitPointCanStillDie)
{
    // "deadly" of 0 leaves one hit point. As a share of 900000 that would round to nothing, but
    // the stored point must stay at 1 while the unit lives, and a small hit must still finish it.
    meet({ "{}" }, { R"({"hp0": 900000})", "{}" });
    hit(R"({"cuthp": 5000000, "deadly": 0})");
    foe().storeHpMpPoint();
    EXPECT_EQ(foe().storeHpPoint, 1);
    hit(R"({"cuthp": 5})");
    EXPECT_EQ(foe().fightMs, -1);
}

TEST_F(Units, oneThatComesWithoutHitPointsNeverEnters)
{
    // A fightMs of -1 marks the dead, here from the start.
    enter({ "{}" }, { R"({"hpp": 0})", "{}" });
    EXPECT_EQ(foe().fightMs, -1);
}

// Damage

TEST_F(Units, damageFollowsStatsAndBuffs)
{
    // In "ap00" the last digit 0 brings a plain amount, in "ap01" the 1 brings a multiple of the
    // attacker's ap0: 101 * 1.5 gives 152. Weakness divides, 300 / 1.5 = 200. The shares are 100
    // thousandths of the full 1000 and of the 500 left, 100 + 50. A broken shield lets 1 through,
    // and a critical hit stops at five times. The bonus for low health holds at 300 of 1000 but
    // not at 301.
    const struct {
        const char *what, *attacker, *target, *step;
        int damage;
    } cases[] = {
        { "rate", R"({"ap0": 101})", "{}", R"({"ap01": 1.5})", 152 },
        { "defence", "{}", R"({"dp0": 1000})", R"({"ap00": 1000})", 320 },
        { "the other defence", "{}", R"({"dp0": 1000})", R"({"ap20": 500})", 500 },
        { "defence ignored", R"({"idp1": 1})", R"({"dp1": 1000})", R"({"ap30": 500})", 500 },
        { "critical", R"({"cp2": 50})", "{}", R"({"ap00": 100, "crit": 1})", 230 },
        { "critical at its most", R"({"cp2": 900})", "{}", R"({"ap00": 100, "crit": 1})", 500 },
        { "reduction", "{}", R"({"cp5": 10})", R"({"ap00": 3})", 1 },
        { "shield holds", "{}", R"({"buffs": {"shield": {"vl": [100]}}})", R"({"ap00": 99})", 0 },
        { "shield breaks", "{}", R"({"buffs": {"shield": {"vl": [100]}}})", R"({"ap00": 100})", 1 },
        { "resisted", "{}", R"({"buffs": {"resistance1": {"vl": [1]}}})", R"({"ap10": 100, "ap20": 7})", 7 },
        { "amplified", "{}", R"({"buffs": {"amplify2": {"vl": [500]}}})", R"({"ap20": 100})", 150 },
        { "weakened", R"({"ap1": 300, "buffs": {"weak1": {"vl": [500]}}})", "{}", R"({"ap11": 1})", 200 },
        { "shares", "{}", R"({"hpp": 500})", R"({"cuthpp": 100, "cuthppp": 100})", 150 },
        { "not of a boss", "{}", R"({"boss": 99})", R"({"cuthp": 5, "cuthpp": 100})", 5 },
        { "bonus", "{}", R"({"hpp": 300})", R"({"ap00": 10, "worse": [{"ap00": 5}, ["stun", "lhp"]]})", 15 },
        { "no bonus", "{}", R"({"hpp": 301})", R"({"ap00": 10, "worse": [{"ap00": 5}, ["stun", "lhp"]]})",
            10 },
        { "spares", "{}", "{}", R"({"ap00": 5000, "deadly": 0})", 999 },
        { "feared", "{}", R"({"id": "W901"})", R"({"ap10": 100})", 120 },
        { "not feared", "{}", R"({"id": "W901"})", R"({"ap20": 100})", 100 },
    };
    for (const auto& [what, attacker, target, step, damage] : cases) {
        // A new battle for each row, so no wound or buff is carried into the next.
        meet({ attacker }, { target, "{}" });
        EXPECT_EQ(hit(step), damage) << what;
    }
}

TEST_F(Units, aSkillOfLowLevelIsDodgedByTheDrawsBelowItsChance)
{
    meet({ "{}" }, { R"({"lv": 30})" });
    const BulletAttributes record(own(), json(R"({"type": 1, "lv": 10})"));
    for (int seed = 1; seed < 3000; ++seed) {
        // The seed is set twice, so checkMiss meets the very number that the test drew itself. It
        // holds if exactly that first draw is compared with 250 of 1000.
        Random::seed = seed;
        const bool isBelow = Random::getRandom() < 250;
        Random::seed = seed;
        ASSERT_EQ(record.checkMiss(foe()), isBelow) << seed;
    }
    foe().addBuff(Buff::STUN, {});
    // Shows that a needless draw is left out; one more would shift all later draws of the battle.
    Random::seed = 1;
    EXPECT_FALSE(record.checkMiss(foe()));
    EXPECT_EQ(Random::seed, 1) << "the stunned cannot dodge, so nothing is drawn";
}

TEST_F(Units, ratingsDecideHowManyBlowsAreCriticalOrDodged)
{
    // Against level 10, 100 of cp1 give 100 / (100 + 100); against level 20, 100 / (100 + 450).
    // Dodging is r / (r + 60): 60 give a half, 20 a quarter, 180 three quarters.
    const struct {
        const char *attacker, *target;
        double criticals, dodges; // Of 100.
    } cases[] = {
        { "{}", "{}", 0, 0 },
        { R"({"cp1": 100})", "{}", 50, 0 },
        { R"({"cp1": 100})", R"({"lv": 20})", 100 / 5.5, 0 },
        { "{}", R"({"cp3": 60})", 0, 50 },
        { "{}", R"({"buffs": {"miss": {"vl": [20]}}})", 0, 25 },
        { R"({"buffs": {"blind": {"vl": [180]}}})", "{}", 0, 75 },
    };
    constexpr int kBlows = 2000;
    for (const auto& [attacker, target, criticals, dodges] : cases) {
        meet({ attacker }, { target });
        int critical = 0, dodged = 0;
        for (int blow = 0; blow < kBlows; ++blow) {
            // Healed before each blow, so the loss is that of one blow: 0 when dodged, 10 as a
            // rule, more when critical.
            foe().hp = foe().hpMax;
            dodged += !foe().addHit(BulletAttributes(own(), json(R"({"ap00": 10})")));
            critical += lost(foe()) > 10;
        }
        // A dodged blow cannot be critical, so the share is taken of those that landed. With 2000
        // blows, 4 points are more than three standard deviations.
        EXPECT_NEAR(100.0 * critical / (kBlows - dodged), criticals, 4) << attacker << target;
        EXPECT_NEAR(100.0 * dodged / kBlows, dodges, 4) << attacker << target;
    }
}

TEST_F(Units, aLifeStealRatingFeedsOnItsOwnKindOfDamage)
{
    // 65 / (65 + 65) is a half and 195 / (195 + 65) three quarters: 100 damage brings 50 of the
    // first kind and 75 of the second. Plain "cuthp" feeds neither.
    meet({ R"({"hpp": 100, "suck0": 65, "suck1": 195})" }); // A half, and three quarters.
    hit(R"({"ap00": 100})");
    EXPECT_EQ(own().hp, 150);
    hit(R"({"ap10": 100})");
    EXPECT_EQ(own().hp, 225);
    hit(R"({"cuthp": 100})");
    EXPECT_EQ(own().hp, 225);
}

TEST_F(Units, aHealGrowsWithTheHealerAndWithWhomItReaches)
{
    // Second row: 50 + 0.5 * 200 + 0.3 * 100 = 180. A "cure" of 100 adds a tenth, and "hp2" of 500
    // on the receiver another half: 100 * 1.1 * 1.5 = 165. The last heal would be 1000 but stops
    // at full health, 900 above the 100 it began with.
    const struct {
        const char *healer, *target, *step;
        int gain;
    } cases[] = {
        { "{}", "{}", R"({"curehp": 50})", 50 },
        { R"({"ap0": 200, "ap1": 100})", "{}", R"({"curehp": 50, "cure0": 0.5, "cure1": 0.3})", 180 },
        { R"({"ap0": 200, "cure": 100})", "{}", R"({"cure0": 0.5})", 110 },
        { R"({"ap0": 200, "cure": 100})", R"({"hp2": 500})", R"({"cure0": 0.5})", 165 },
        { R"({"ap0": 2000})", "{}", R"({"cure0": 0.5})", 900 },
    };
    for (const auto& [healer, target, step, gain] : cases) {
        meet({ healer, target });
        own(1).hp = 100;
        own(1).beHit(BulletAttributes(own(0), json(step)));
        EXPECT_EQ(own(1).hp - 100, gain) << healer << target << step;
    }
}

TEST_F(Units, woundsBringEnergy)
{
    meet();
    hit(R"({"ap00": 500})");
    EXPECT_EQ(foe().mp, 420) << "0.7 of 1200, for half of the hit points";
}

TEST_F(Units, stealingStopsAtAShieldAndReflectionNeverKills)
{
    meet({ R"({"hpp": 100})" }, { "{}", R"({"anti0": 75})" });
    hit(R"({"ap00": 100, "suckhp": 0.5})");
    EXPECT_EQ(own().hp, 150);
    // The step brings the target a shield of its own, which counts before the damage does. Nothing
    // gets through, so nothing is stolen.
    hit(R"({"ap00": 100, "suckhp": 0.5, "shield": {"vl": [500]}})");
    EXPECT_EQ(own().hp, 150);
    // A rating of 75 sends back half: 50 of the 100. Half of 800 would kill the attacker at 100
    // and leaves it 1 instead.
    foe(1).beHit(BulletAttributes(own(), json(R"({"ap00": 100})")));
    EXPECT_EQ(own().hp, 100);
    foe(1).beHit(BulletAttributes(own(), json(R"({"ap00": 800})")));
    EXPECT_EQ(own().hp, 1);
}

TEST_F(Units, aDrainFeedsTheAttackerByItsFullAmount)
{
    meet({ "{}" }, { R"({"mpp": 50})" });
    // 50 thousandths of 1200 are 60. The drain takes no more than that, yet the attacker gets half
    // of the full 200.
    ASSERT_EQ(foe().mp, 60);
    hit(R"({"cutmp": 200, "suckmp": 0.5})");
    EXPECT_EQ(std::pair(foe().mp, own().mp), std::pair(0, 100));
}

TEST_F(Units, aBonusMayBringAPurificationOfItsOwn)
{
    meet();
    foe().addBuffs(json(R"({"fast": {"vl": [100]}, "steel": {"vl": [100]}})"));
    // At full health the condition "lhp" does not hold, so nothing is removed. In the second hit
    // one condition of the list, the steel buff, is enough.
    hit(R"({"worse": [{"purify": [1, ["fast", "stun"]]}, "lhp"]})");
    EXPECT_TRUE(foe().hasBuff(Buff::FAST));
    hit(R"({"worse": [{"purify": [1, ["fast", "stun"]]}, ["lhp", "steel"]]})");
    EXPECT_FALSE(foe().hasBuff(Buff::FAST));
    EXPECT_TRUE(foe().hasBuff(Buff::STEEL));
}

TEST_F(Units, aBonusLeavesTheStepAsItWas)
{
    // The bonus adds 2 seconds to the stun of 1, giving 3000 ms, and its "del" strikes out the
    // bind. A step is shared by all its uses, so the merge must not write into it.
    meet();
    const Value step
        = json(R"({"stun": {"t": 1}, "bind": {}, "worse": [{"stun": {"t": 2}, "bind": "del"}, "hhp"]})");
    foe().beHit(BulletAttributes(own(), step));
    EXPECT_EQ(foe().getBuff(Buff::STUN)->duration, 3000);
    EXPECT_FALSE(foe().hasBuff(Buff::BIND));
    EXPECT_EQ(step["stun"]["t"], 1);
}

TEST_F(Units, aHeavyHitBreaksACommonAttackButNoUltimate)
{
    meet();
    // Put into the first step by hand, so that there is an attack to break.
    foe().currSkillStep = foe().skillList[0]->getInitStep(0);
    // The limit is 120 of the 1000 full points: 119 leaves the attack going, 120 ends it, and the
    // ultimate goes on despite the same blow.
    hit(R"({"ap00": 119})");
    EXPECT_TRUE(foe().currSkillStep);
    hit(R"({"ap00": 120})");
    EXPECT_FALSE(foe().currSkillStep);
    foe().useSuperSkill();
    hit(R"({"ap00": 120})");
    EXPECT_TRUE(foe().currSkillStep);
}

TEST(Damage, isWrittenShort)
{
    // A digit follows the unit if the rest is more than a tenth of it: 1100 leaves 100 and shows
    // none, 1101 shows one. A head of two digits goes without, as in 129999.
    for (const auto& [value, text] : { std::pair { 999, "999" }, { 1100, "1千" }, { 1101, "1千1" },
             { 11000, "1万" }, { 99999, "9万9" }, { 129999, "12万" } })
        EXPECT_EQ(Warrior::fomateDamage(value), text);
}

// Buffs

TEST_F(Units, aBuffOfASecondLastsTwentyOneTicksAndPoisonsInEach)
{
    meet();
    // 30 a second are 1.5 a tick, cut to 1, so 21 ticks cost 21. 19 a second are 0.95 a tick and
    // cost nothing. A second has 20 ticks, and the buff lasts one more.
    for (const auto& [poison, damage] : { std::pair { 30, 21 }, { 19, 0 } }) {
        foe().hp = foe().hpMax;
        foe().addBuff(Buff::POISON, Value::record({ { "t", 1 }, { "vl", Value::list({ poison }) } }));
        EXPECT_EQ(ticksUntil([&] { return !foe().hasBuff(Buff::POISON); }, [&] { foe().checkBuffs(); }), 21);
        EXPECT_EQ(lost(foe()), damage);
    }
}

TEST_F(Units, willShortensAStunButNoPoison)
{
    // 10 / (10 + 30) is the quarter taken off the stun: 2000 becomes 1500.
    meet({ "{}" }, { R"({"cp4": 10})" }); // A quarter, against 30.
    hit(R"({"stun": {"t": 2}, "poison": {"t": 2, "vl": [30]}})");
    EXPECT_EQ(foe().getBuff(Buff::STUN)->duration, 1500);
    EXPECT_EQ(foe().getBuff(Buff::POISON)->duration, 2000);
}

TEST_F(Units, equalBuffsMixByTheRuleOfTheirType)
{
    meet();
    // Of two strong buffs the higher value wins, even with less time left; at equal values the
    // longer time counts. A stun keeps the longer time. The amplifying one holds on to the first,
    // though the second is both higher and longer.
    const struct {
        Buff::Type type;
        const char* second;
        int duration, value;
    } cases[] = {
        { Buff::STRONG, R"({"t": 9, "vl": [50]})", 5000, 100 },
        { Buff::STRONG, R"({"t": 9, "vl": [100]})", 9000, 100 },
        { Buff::STRONG, R"({"t": 1, "vl": [200]})", 1000, 200 },
        { Buff::STUN, R"({"t": 1})", 5000, 100 },
        { Buff::STUN, R"({"t": 9})", 9000, 100 },
        { Buff::AMPLIFY0, R"({"t": 9, "vl": [200]})", 5000, 100 },
    };
    for (const auto& [type, second, duration, value] : cases) {
        // Without a type it clears all buffs, so each row starts from none.
        foe().removeBuff();
        foe().addBuff(type, json(R"({"t": 5, "vl": [100]})"));
        foe().addBuff(type, json(second));
        ASSERT_EQ(foe().buffsOf(type).size(), 1u) << second;
        EXPECT_EQ(foe().getBuff(type)->duration, duration) << second;
        EXPECT_EQ(foe().getBuff(type)->value(), value) << second;
    }
    // Different ids keep two buffs of one type apart. Each 1000 doubles, and they multiply: 2 * 2
    // = 4.
    foe().addBuff(Buff::STRONG, json(R"({"vl": [1000], "id": "a"})"));
    foe().addBuff(Buff::STRONG, json(R"({"vl": [1000], "id": "b"})"));
    EXPECT_EQ(foe().getApRate(0), 4);
}

TEST_F(Units, refuseWhatTheyAreImmuneTo)
{
    meet();
    // Three ways to refuse: the shield and the immunity name what they keep off, while the
    // resistance keeps off the burn, whose sign is 1. The poison has sign 0 and gets through,
    // until the purification names it.
    foe().addBuffs(json(R"({"shield": {"vl": [9, ["stun"]]}, "immune": {"vl": [1, ["mov"]]},
        "resistance1": {"vl": [1]}})"));
    hit(R"({"stun": {}, "mov": -500, "burn": {"sign": 1}, "poison": {"sign": 0}})");
    EXPECT_FALSE(foe().hasBuff(Buff::STUN));
    EXPECT_FALSE(foe().hasBuff(Buff::BURN));
    EXPECT_EQ(foe().x, 6000);
    EXPECT_TRUE(foe().hasBuff(Buff::POISON));
    hit(R"({"purify": [1, ["poison"]]})");
    EXPECT_FALSE(foe().hasBuff(Buff::POISON));
}

TEST_F(Units, theSilencedStrikeAndTheBoundStandButFight)
{
    // Filled before the battle starts, so that the third skill is one that can be used.
    game.cfg_Skill.set("ST02", json(R"({"pl": [0, 0, 1300], "step": [[0.3, {"cuthp": 1}]]})"));
    meet({ R"({"rank": 1})" });
    // The enemy's edge is 900 away, within the 1300 of the first skill; out of reach, canEvent
    // could be false for another reason.
    own().x = 4600; // In reach.
    const auto usable = [this] {
        std::vector<bool> skills;
        for (const auto& skill : own().skillList)
            skills.push_back(skill->canEvent());
        return skills;
    };
    using testing::ElementsAre;
    EXPECT_THAT(usable(), ElementsAre(true, true, true));
    own().addBuff(Buff::BIND, {});
    EXPECT_THAT(usable(), ElementsAre(true, true, true));
    own().addBuff(Buff::SILENCE, {});
    EXPECT_THAT(usable(), ElementsAre(true, false, false));

    // Silence is laid on again for each case, because what counts is the moment it lands: a common
    // attack goes on, an ultimate is cut off.
    own().currSkillStep = own().skillList[0]->getInitStep(0);
    own().addBuff(Buff::SILENCE, {});
    EXPECT_TRUE(own().currSkillStep);
    own().useSuperSkill();
    own().addBuff(Buff::SILENCE, {});
    EXPECT_FALSE(own().currSkillStep) << "it breaks an ultimate";

    // Out of reach again, so an unbound unit would walk. It stands for 20 ticks while bound and
    // moves in the first tick after.
    own().x = 1000;
    for (int tick = 0; tick < 20; ++tick)
        own().checkAction();
    EXPECT_EQ(own().x, 1000);
    own().removeBuff(Buff::BIND);
    own().checkAction();
    EXPECT_GT(own().x, 1000);
}

TEST_F(Units, aSkillForTheWoundedWaitsForTheWound)
{
    // The minus turns the condition round: usable at half of the hit points or less, so 501 of
    // 1000 is still too many.
    game.cfg_Skill.set("ST02", json(R"({"hpr": -0.5, "step": [[0.3, {"cuthp": 1}]]})"));
    meet({ R"({"rank": 1})" });
    for (const auto& [hp, isUsable] : { std::pair(501, false), { 500, true } }) {
        own().hp = hp;
        EXPECT_EQ(own().skillList[2]->canEvent(), isUsable) << hp;
    }
}

TEST_F(Units, theInvincibleAreNeitherFoundNorHit)
{
    meet();
    // Nearer than the other enemy, so the nearest-first order would choose it if it could be
    // found.
    foe(0).x = 5000;
    foe(0).addBuff(Buff::INVINCIBLE, {});
    EXPECT_EQ(own().findAim(fight().team2List, 15000, 0, Skill::getSortFun(0)), &foe(1));
    // By the farthest-first order, because the seeker itself is in the list at distance 0.
    EXPECT_EQ(foe(1).findAim(fight().team2List, 15000, 0, Skill::getSortFun(1)), &foe(0)) << "by friends";
    shoot(R"({"aoe": 3000, "cuthp": 10})", foe(1));
    EXPECT_EQ(std::pair(lost(foe(0)), lost(foe(1))), std::pair(0, 10));
}

TEST_F(Units, anAttachedSkillWithoutDelaysGoesRoundOnceATick)
{
    // Both delays are 0, so nothing but the end of a round stops the steps within a tick. One
    // round costs 1 + 10, two ticks 22.
    game.cfg_Skill.set(
        "ST10", json(R"({"pl": [0, 0, 9000], "step": [[0, {"cuthp": 1}], [0, {"cuthp": 10}]]})"));
    meet();
    own().addBuff(Buff::ATTACH, json(R"({"vl": ["ST10", 1]})"));
    // An unknown skill id must be harmless: the damage below comes from the other buff alone.
    own().addBuff(Buff::ATTACH, json(R"({"vl": ["no such skill"]})"));
    own().checkBuffs();
    own().checkBuffs();
    EXPECT_EQ(lost(foe()), 22);
}

TEST_F(Units, anAuraEndsWithItsOwner)
{
    // The aim of 3 leaves the owner out: the friend gets the 50 points and the doubled attack, the
    // owner keeps its 1000.
    game.cfg_Skill.set("ST02", json(R"({"ps": {"aim": 3, "hp0": 50, "buffs": {"strong": {"vl": [1000]}}}})"));
    meet({ R"({"rank": 1})", "{}" });
    EXPECT_EQ(own(0).hpMax, 1000);
    EXPECT_EQ(own(1).hpMax, 1050);
    EXPECT_EQ(own(1).getApRate(), 2);
    own(0).dead();
    EXPECT_EQ(own(1).getApRate(), 1);
}

TEST_F(Units, aDragonStrikesAndHealsWithATenthOfItsSidesPower)
{
    game.cfg_Skill.set("D01", json(R"({"qt": 1, "step": [[0.1, {"range": 15000, "sct": 5, "ap21": 2}],
        [0.1, {"aim": 1, "range": 15000, "cure0": 0.5}], [0.1, null]]})"));
    meet({ R"({"hpp": 500})" });
    // A tenth of 1000 is 100, so the strike of 2 costs each enemy 200 and the heal of 0.5 brings
    // 50. The power has to be set before the dragon is called.
    model<ModelFight>().fightData->power1 = 1000;
    fight().readyDragon("D01");
    ASSERT_TRUE(app.runUntil([&] { return own().hp > 500; }, 5));
    EXPECT_EQ(own().hp, 550);
    EXPECT_EQ(std::pair(lost(foe(0)), lost(foe(1))), std::pair(200, 200));
}

// Projectiles

TEST_F(Units, longShotsHurryAndShortLobsTakeTheirTime)
{
    meet();
    // A shot at 10000 flies twice as fast as one at 5000. One that starts downwards is slowed at
    // short range, 2800 instead of 4000 at 600, but no longer at 1500. The last row keeps a speed
    // of 1, as a shot without any speed would not arrive.
    const struct {
        int distance;
        const char* step;
        int speed;
    } cases[] = {
        { 10000, R"({"bs": 4000})", 8000 },
        { 5000, R"({"bs": 4000})", 4000 },
        { 600, R"({"bs": 4000, "bza": -100})", 2800 },
        { 1500, R"({"bs": 4000, "bza": -100})", 4000 },
        { 600, R"({"bs": 4000, "bza": 100})", 4000 }, // The slow-down would divide by 0.
        { 600, R"({"bs": 1, "bza": -1000})", 1 },
    };
    for (const auto& [distance, step, speed] : cases) {
        foe().x = own().x + distance;
        EXPECT_EQ(shoot(step, foe())->xSpeed, speed) << distance << step;
    }
}

TEST_F(Units, aShotHitsAtItsTargetsEdgeOrEndsAfterFiftyOneTicks)
{
    meet();
    // At 100 a second it covers about 255 of the 4500 to the enemy's edge before its time is over.
    EXPECT_EQ(fly(shoot(R"({"bs": 100, "cuthp": 10})", foe())), 51);
    EXPECT_EQ(lost(foe()), 0);
    // 4000 a second are 200 a tick, and 4500 / 200 = 22.5 makes 23 ticks.
    EXPECT_EQ(fly(shoot(R"({"bs": 4000, "cuthp": 10})", foe())), 23);
    EXPECT_EQ(lost(foe()), 10);
    EXPECT_EQ(lost(foe(1)), 0) << "it stands on the same spot, but is not aimed at";
}

TEST_F(Units, aPiercingShotHitsTheNearestAndFades)
{
    meet({ "{}" }, { "{}", "{}", "{}", "{}" });
    // Not in the order of the list, so the strikes must follow the distance: 6000, 6100, 6200.
    // Each takes a fifth less than the one before, 100, 80, 64, and the third uses up "bang", so
    // the one at 6300 is spared.
    const int places[] = { 6000, 6300, 6100, 6200 };
    for (int i = 0; i < 4; ++i)
        foe(i).x = places[i];
    EXPECT_TRUE(shoot(R"({"free": 1, "bang": 3, "fade": 0.2, "cuthp": 100})", foe())->isSpent());
    EXPECT_EQ((std::array { lost(foe(0)), lost(foe(1)), lost(foe(2)), lost(foe(3)) }),
        (std::array { 100, 0, 80, 64 }));
}

TEST_F(Units, aShotThatEndsTheBattleAtItsLaunchIsCleared)
{
    meet({ "{}" }, { "{}" });
    // Without a speed it strikes while it is being made, so the battle is already won when
    // addBullet receives it.
    const auto bullet = shoot(R"({"bang": 2, "cuthp": 5000})", foe());
    ASSERT_EQ(fight().winner, 1);
    fight().addBullet(bullet);
    EXPECT_TRUE(bullet->isSpent()) << "nobody else would clear it";
}

TEST_F(Units, aBounceReturnsOnlyIfItMay)
{
    meet();
    // The bounce goes to each enemy once and ends, although five strikes are allowed.
    shoot(R"({"bnc": 1, "bang": 5, "cuthp": 1})", foe());
    EXPECT_EQ(std::pair(lost(foe(0)), lost(foe(1))), std::pair(1, 1));
    // Now it may come back and uses all five: three on the first and two on the second, 30 and 20
    // on top of the 1 from before.
    shoot(R"({"bnc": 2, "bang": 5, "cuthp": 10})", foe());
    EXPECT_EQ(std::pair(lost(foe(0)), lost(foe(1))), std::pair(31, 21));
}

TEST_F(Units, aHomingShotFindsAnotherWhenItsTargetDies)
{
    meet();
    const auto bullet = shoot(R"({"bs": 4000, "bg": 10, "cuthp": 10})", foe());
    // Dies while the shot is still in the air, so the shot has to choose again in flight.
    foe().dead();
    fly(bullet);
    EXPECT_EQ(lost(foe(1)), 10);
}

TEST_F(Units, aDelayedAreaHitReachesTheHiddenToo)
{
    meet();
    foe(1).addBuff(Buff::HIDE, {});
    // A hidden unit is not found as a target, which leaves one of the two.
    EXPECT_EQ(own().findAimList(fight().team2List, 15000, 1).size(), 1u);
    // The area reaches the hidden one with half the damage, 10 * 0.5 = 5, and the delay of 0.2
    // seconds makes four ticks of checkHits.
    shoot(R"({"aoe": 500, "fade": 0.5, "delay": 0.2, "cuthp": 10})", foe());
    EXPECT_EQ(ticksUntil([&] { return lost(foe(1)) > 0; }, [&] { foe(1).checkHits(); }), 4);
    EXPECT_EQ(lost(foe(1)), 5);
}

// Targets

TEST_F(Units, aRandomOrderLeavesNobodyOut)
{
    meet({ "{}" }, { "{}", "{}", "{}" });
    std::map<Warrior*, int> firsts;
    // An even draw would give each of the three about 200 of the 600. The limit of 110 is low
    // enough for an uneven shuffle, but not for one that passes somebody over.
    for (int strike = 0; strike < 600; ++strike)
        ++firsts[own().findAim(fight().team2List, 15000, 1, Skill::getSortFun(-1))];
    for (const auto& unit : fight().team2List)
        EXPECT_GT(firsts[unit.get()], 150 - 40) << "A quarter of the strikes, at the least.";
}

TEST_F(Units, theRangeIsStrictAndSparesWhoIsInTheAir)
{
    meet({ "{}" }, { "{}" });
    // 5000 between the centres less 500 to the edge is 4500: a range of 4500 just misses, 4501
    // finds.
    EXPECT_FALSE(own().findAim(fight().team2List, 4500, 0));
    EXPECT_TRUE(own().findAim(fight().team2List, 4501, 0));
    // Kind 2 looks for those in the air and kind 0 for those on the ground, so a height of 1 swaps
    // the two answers.
    EXPECT_FALSE(own().findAim(fight().team2List, 4501, 2));
    foe().z = 1;
    EXPECT_FALSE(own().findAim(fight().team2List, 4501, 0));
    EXPECT_TRUE(own().findAim(fight().team2List, 4501, 2));
}

TEST_F(Units, eachOrderHasItsFirstButATauntBeatsThemAll)
{
    // The enemy at place n is made the first of order n: nearest, farthest, most hit points, most
    // wounded, highest ap0, highest ap1. The third has 4000 points but is not at full health, so
    // order 2 goes by points and not by share.
    meet({ "{}" },
        { "{}", "{}", R"({"hp0": 5000, "hpp": 800})", R"({"hpp": 500})", R"({"ap0": 9})", R"({"ap1": 9})",
            "{}" });
    foe(0).x = 5000;
    foe(1).x = 7000;
    const auto first
        = [&](int sort) { return own().findAim(fight().team2List, 15000, 1, Skill::getSortFun(sort)); };
    for (int sort = 0; sort <= 5; ++sort)
        EXPECT_EQ(first(sort), &foe(sort)) << sort;
    // The seventh is plain and would not come first in any of these orders without the taunt.
    foe(6).addBuff(Buff::TAUNT, {});
    for (int sort = 0; sort <= 5; ++sort)
        EXPECT_EQ(first(sort), &foe(6)) << sort;
}

}
