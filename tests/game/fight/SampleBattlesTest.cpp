/*
 * Plays the game's own stages, rivals and skills to see that they are balanced and complete, so a
 * change of the tables can fail here as well as a change of the rules. rowsOf makes a side, begin
 * puts it into every line of a stage and starts the battle with a fixed seed, and play lets
 * auto-fight finish it and measures the time. hasAnEffect goes round that loop and ticks one skill
 * by hand. Stages handed to begin are written to, so they must be copies or freshly made.
 */
#include "game/view/layer/fight/unit/Bullet.h"
#include "standin/Battle.h"
#include "standin/Townsfolk.h"
#include "tests/game/JsonText.h"
#include "tests/game/fight/BareBattle.h"

#include <set>
#include <sstream>

namespace {

// Sides are numbered as in the battle: a winner of 1 is the player, 2 the enemy, and 0 means that
// the battle is still undecided.
class SampleBattles : public BareBattle {
protected:
    using Ids = std::vector<String>;

    // Without equipment, and with skills that lag behind.
    static Value rowsOf(const Ids& ids, int lv, int rank)
    {
        // The first three ids fight and the rest wait on the bench, so five ids make groups of
        // three and two. The skill lag is a whole number: 0 up to level 3, -1 at level 6, -8 at
        // level 34.
        const Value rows = Value::list({ Value::list(), Value::list() });
        for (const String& id : ids)
            rows[rows[0].size() < 3 ? 0 : 1].push(Value::record(
                { { "id", id }, { "lv", lv }, { "rank", rank }, { "star", 1 }, { "slv", -lv / 4 } }));
        return rows;
    }

    void begin(const Value& stage, const Value& own)
    {
        // In a line the enemy stands at place 1 and the own side at place 2. It has to be there
        // before setPVEData reads the stage.
        for (const Value& line : stage["line"].items())
            line.set(2, own);
        stage.set("type", ModelPVE::FIGHT);
        // The fixed seed makes the outcome the same in each run, so the limits of the tests can be
        // narrow.
        stage.set("seed", 7);
        const auto battle = make<FightData>();
        battle->setPVEData(stage);
        start(battle);
    }

    // By auto-fight; gives the seconds that the player watches it at the usual speed.
    double play(const String& stageId, const Value& own)
    {
        begin(game.cfg_Combat[stageId].copyValues(), own);
        CommandFight::autoMode = CommandFight::kAutoFight;
        // The last speed of the list. It does not change the result, which is taken from the
        // scene's clock and not from the frames played.
        PanelFight::fpsLv = static_cast<int>(PanelFight::FPS_LIST.size()) - 1;
        const int clockMs = fight().sceneMS;
        // If the limit of 200 passes first, the winner is still 0, and the callers notice it by
        // their check of the winner.
        app.runUntil([] { return fight().winner != 0; }, 200);
        // The clock runs down, so the later value is subtracted from the earlier one.
        return (clockMs - fight().sceneMS) / 1000.0 / PanelFight::DEFAULT_FPS;
    }

    // With everybody half hurt, the enemies at the far end of the skill's range: whether anybody's state
    // changes.
    static bool hasAnEffect(Warrior& caster, Skill& skill)
    {
        // A skill without a range of its own is tried at 1200; very long ones are cut to 9000.
        const int reach = skill.skillConfig().range, range = reach > 0 ? std::min(reach, 9000) : 1200;
        const WarriorList all = fight().getTeamList();
        for (const auto& unit : all) {
            unit->removeBuff();
            // Half of the points leaves room in both directions, so a heal shows as well as a
            // wound.
            unit->hpMax = 2'000'000;
            unit->hp = 1'000'000;
            unit->lv = 1; // Nobody dodges.
            // Has to come before readyFinalAttrs, which works the final values out from the
            // initial ones.
            unit->initAttrs.cp3 = 0;
            unit->readyFinalAttrs();
            // Ranges are strict and measured to the target's edge: with a range of 1300 and radii
            // of 500 the enemy stands 1799 away, its edge at 1299.
            unit->setPos(0, unit->team == caster.team ? 3000 : 3000 + range + unit->radii - 1, 0);
        }
        // Set directly, so that the conditions for using the skill do not matter here.
        caster.currSkillStep = skill.getInitStep(0);
        for (int tick = 0; tick < 100; ++tick) {
            caster.checkCurrSkillStep();
            // Goes over a copy, because a bullet's action may change the list. The hits that a
            // delay holds back land in checkHits.
            for (const auto& bullet : std::vector(fight().bulletList))
                bullet->checkAction();
            for (const auto& unit : all)
                unit->checkHits();
        }
        return std::ranges::any_of(all, [](const Ref<Warrior>& unit) {
            return unit->hp != 1'000'000
                || std::ranges::any_of(Buff::BUFF_LIST, [&](Buff::Type type) { return unit->hasBuff(type); });
        });
    }
};

TEST_F(SampleBattles, aNewPlayerWinsTheFirstChapterInFightsOfAGoodLength)
{
    const struct {
        const char* stage;
        Ids companions;
        int lv;
    } cases[] = {
        { "C0001", {}, 1 },
        { "C0002", {}, 2 },
        { "C1003", { "A001" }, 2 },
        { "C0004", { "A001" }, 3 },
        { "C1006", { "A001", "A003" }, 5 },
        { "C1008", { "A001", "A003" }, 7 },
    };
    // By value, since the team is changed: one empty place is added at its end and filled with
    // each leader in turn.
    for (auto [stage, team, lv] : cases) {
        team.emplace_back();
        for (const char* leader : { "A900", "A910" }) {
            team.back() = leader;
            const double seconds = play(stage, rowsOf(team, lv, 0));
            EXPECT_EQ(fight().winner, 1) << stage << leader;
            EXPECT_TRUE(seconds > 12 && seconds < 60) << stage << leader << ": " << seconds;
        }
    }
}

TEST_F(SampleBattles, theRageLessonsNeedNoMoreStrokesThanTheyAskFor)
{
    // The first lesson brings its own team along; for the later one a team of level 6 is made up.
    const Value first = model<ModelGuide>().getData("CGUIDE"), later = game.cfg_Combat["C1007"];
    for (const auto& [lesson, team] : { std::pair(first, first["line"][0][2].copyValues()),
             std::pair(later, rowsOf({ "A900", "A001", "A003" }, 6, 0)) }) {
        // Copied because the line is cut down here and begin adds its own keys.
        const Value stage = lesson.copyValues();
        stage.set("line", Value::list({ stage["line"][1] })); // The enemy comes with the second wave.
        begin(stage, team);
        const auto& enemies = fight().team2List;
        const auto enemy = std::ranges::find_if(
            enemies, [](const Ref<Warrior>& unit) { return unit->hasBuff(Buff::RAGE); });
        ASSERT_NE(enemy, enemies.end());
        ASSERT_TRUE(app.runUntil([&] { return (*enemy)->checkRage() && fight().rageMS > 0; }, 20));
        // Nineteen strokes have to bring the enemy down to its last hit point. If it has more
        // left, its hit points and the damage done are printed.
        for (int stroke = 0; stroke < 19; ++stroke)
            fight().injuredRageWarrior(0);
        EXPECT_EQ((*enemy)->hp, 1) << stage["name"].toText() << (*enemy)->hpMax << " " << fight().rageDamage;
    }
}

TEST_F(SampleBattles, aNewPlayerBeatsTheNextRivalsOfTheArena)
{
    constexpr int kNext = 7;
    Player player(World::unguided().tables());
    player.createRole("阿灯", "A900");
    for (const char* id : { "A001", "A003", "A006" })
        player.gain(id, 1);
    // All heroes get level 7, the leader included, so only the rank below sets the leader apart.
    for (const auto& [id, hero] : player.record()["avatars"].entries())
        hero.set("lv", 7);
    player.hero("A900").set("rank", 1); // By the tutorial.
    const Value team = json(R"([["A900", "A001", "A003"], ["A006"]])");
    // The last seven of the townsfolk, from kTownsfolk - 7 to kTownsfolk - 1.
    for (int number = kTownsfolk - kNext; number < kTownsfolk; ++number) {
        const Value rivals = townsman(player, number)["team"][0];
        const auto battle = make<FightData>();
        battle->setFightData(describeBattle(player, ModelPVE::PVP, "M10", team, rivals, number));
        start(battle);
        app.runUntil([] { return fight().winner != 0; }, 200);
        EXPECT_EQ(fight().winner, 1) << number;
    }
}

TEST_F(SampleBattles, theLastStageTakesATrainedTeam)
{
    const Ids team { "A910", "A019", "A015", "A012", "A021" };
    // The same five must lose at level 15 and win within a minute at level 34, so the stage is
    // neither too easy nor out of reach.
    play("C1025", rowsOf(team, 15, 2));
    EXPECT_EQ(fight().winner, 2);
    EXPECT_LT(play("C1025", rowsOf(team, 34, 6)), 60);
    EXPECT_EQ(fight().winner, 1);
}

TEST_F(SampleBattles, everySkillReachesSomebodyAndShowsAndSounds)
{
    for (const Value& table : { game.cfg_Avatar, game.cfg_Warrior }) {
        for (const String& id : table.keys()) {
            const Value line = Value::list({ "M01", rowsOf({ "W001", "W001" }, 40, 0) });
            // Rank opens skills, hence the high one. The second unit gives skills for friends
            // somebody to work on.
            begin(Value::record({ { "line", Value::list({ line }) } }), rowsOf({ id, "W995" }, 40, 10));
            Warrior& caster = *CommandFight::getWarrior(id, fight().team1List);
            for (const auto& skill : caster.skillList) {
                // Places without a skill and skills without steps have nothing to play out.
                if (!skill || skill->stepCount() == 0)
                    continue;
                SCOPED_TRACE(skill->skillConfig().id);
                EXPECT_TRUE(hasAnEffect(caster, *skill));
                // A last step with a null body strikes nothing and just takes time.
                EXPECT_FALSE(skill->finalStepList[skill->stepCount() - 1][1])
                    << "its motion needs time to show";
                for (const Value& step : skill->finalStepList.items()) {
                    const Value looks = game.cfg_Effect[step[1]["e"]];
                    const auto sounds = [&](const char* key) { return looks[key]["s"].toBool(); };
                    // Steps without a body are excused; the others need a sound under at least one
                    // of the four keys.
                    EXPECT_TRUE(
                        !step[1] || std::ranges::any_of(std::array { "h", "h1", "h2", "h3" }, sounds));
                    EXPECT_EQ(looks["b"].toBool(), step[1]["bs"].toBool()) << "what flies has a body";
                }
            }
        }
    }
}

TEST_F(SampleBattles, theSkillsBringEveryRuleIntoPlay)
{
    std::set<String> used;
    // Gathers the keys of the step bodies themselves; what is nested deeper, as inside "worse",
    // does not count.
    for (const auto& [id, row] : game.cfg_Skill.entries())
        for (const Value& step : row["step"].items())
            for (const String& key : step[1].keys())
                used.insert(key);
    // A step lays on a buff under the buff's own name, so each name has to turn up among the keys.
    for (const Buff::Type type : Buff::BUFF_LIST)
        EXPECT_TRUE(used.contains(String(Buff::nameOf(type)))) << Buff::nameOf(type);
    std::istringstream keys(
        "aim reach range sort sct up lvup wrup e bs bsa bza bzf bw bh bg bx bz flat free aoe fade bang bnc "
        "delay "
        "ap00 ap01 ap02 ap10 ap11 ap12 ap20 ap21 ap22 ap30 ap31 ap32 curehp cure0 cure1 curemp cuthp cuthpp "
        "cuthppp cutmp suckhp suckmp deadly breakin mov blow hit crit purify worse");
    for (String key; keys >> key;)
        EXPECT_TRUE(used.contains(key)) << key;
}

}
