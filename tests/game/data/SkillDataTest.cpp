/*
 * Turns configuration rows into the numbers and texts of a skill and compares them with values
 * worked out by hand. The fixture sets the power constants first, since growth with level depends
 * on them. Most tests then feed a JSON row to SkillConfig, while the last one looks skills up by
 * id through SkillData.
 */
#include "game/data/SkillData.h"
#include "tests/game/data/PlayerTest.h"

using testing::ElementsAre;

class SkillDataTest : public PlayerTest {
protected:
    SkillDataTest() { setConstant("power", R"({"sk_a": 1, "sk_b": 2})"); } // A level counts lv * lv + 2 * lv.
};

TEST_F(SkillDataTest, tellsFromTheIdWhatTheRowLeavesOut)
{
    struct Case {
        std::string_view row;
        int type, priority, ball, quietTime;
    };
    // S11 without qt gets 0.5 s + 0.3 s = 800 ms, so the last delay is not counted. Zeros written
    // in a row are kept; defaults may fill only missing keys.
    const Case cases[] = {
        { R"({"id": "S10"})", 0, 10, 1, 0 },
        { R"({"id": "S11", "step": [[0.5, null], [0.3, null], [0.2, null]]})", 2, 0, 1, 800 },
        { R"({"id": "S11", "step": [[0.5, null], [0.3, null]], "qt": 0})", 2, 0, 1, 0 },
        { R"({"id": "S12"})", 1, 1000, 2, 0 },
        { R"({"id": "S15"})", 1, 60, 5, 0 },
        { R"({"id": "S15", "type": 0, "pri": 0, "ball": 0})", 0, 0, 0, 0 },
        { R"({"id": "D02"})", 3, 0, 2, 0 },
        { R"({"id": "Sx"})", 0, 10, 1, 0 },
        { R"([[0, null]])", 0, 0, 0, 0 },
    };
    for (const auto& [row, type, priority, ball, quietTime] : cases) {
        const SkillConfig skill(json(row));
        EXPECT_EQ(skill.type, type) << row;
        EXPECT_EQ(skill.priority, priority) << row;
        EXPECT_EQ(skill.ball, ball) << row;
        EXPECT_EQ(skill.quietTime, quietTime) << row;
    }
}

TEST_F(SkillDataTest, growsTheStepsWithLevelAndCaster)
{
    struct Caster final : SkillCaster {
        int getInitKey(std::string_view stat) const override { return stat == "ap0" ? 100 : 0; }
    } caster;
    // Level 2 counts 2 * 2 + 2 * 2 = 8, so ap01 starts at 1 and grows to 83 in the first step.
    const SkillConfig skill(
        json(R"({"id": "S13", "pl": [1.5, 8, 900], "gl": {"e": "fx", "ap01": 1, "vl": [5]},
        "up": {"ap01": 10, "vl": [1], "other": 3}, "lvup": {"ap01": 0.5}, "wrup": {"ap0": {"ap01": 0.01}},
        "step": [[0.1, {"e": "own"}], [0.2, {"up": 0, "range": 0, "ap01": 2}], [0.3, null]]})"));
    EXPECT_EQ(skill.warmup, 1500);

    const Value steps = skill.getFinalStepList(2, &caster);
    const Value first = steps[0][1];
    EXPECT_EQ(first["e"].toText(), "own");
    EXPECT_DOUBLE_EQ(first["ap01"].toNumber(), 1 + 8 * 10 + 2 * 0.5 + 100 * 0.01);
    EXPECT_EQ(first["vl"][0].toInt(), 5 + 8);
    EXPECT_TRUE(first["other"].isNone());
    EXPECT_EQ(first["range"].toInt(), 900);
    // The step's own 2 replaces the shared 1, and its up of 0 stops only that growth; lvup and
    // wrup still add 1 each.
    EXPECT_DOUBLE_EQ(steps[1][1]["ap01"].toNumber(), 2 + 1 + 1);
    EXPECT_EQ(steps[1][1]["range"].toInt(), 0);
    EXPECT_TRUE(steps[2][1].isNone());

    // Basic attacks run at level 0, where the tables count once.
    EXPECT_DOUBLE_EQ(skill.getFinalStepList(0)[0][1]["ap01"].toNumber(), 1 + 10 + 0.5);
    EXPECT_THAT(skill.getJobs(), ElementsAre("ap0"));
    EXPECT_TRUE(SkillConfig(json("{}")).getFinalStepList(1).isNone());
}

TEST_F(SkillDataTest, describesBuffsInPercent)
{
    struct Case {
        std::string_view buff;
        double value;
        std::string_view text;
    };
    // weak follows value / (value + 1000), so 250 gives 250 / 1250 = 20%. At -1000 the divisor
    // would be zero, and the text must still read 0%.
    const Case cases[] = { { "weak", 1000, "50%" }, { "strong", 250, "25%" },
        { "resistance0", 0.125, "12.5%" }, { "weak", 250, "20.0%" }, { "steel1", 500, "50%" },
        { "weak", -1000, "0%" }, { "burn", 12.5, "13" } };
    for (const auto& [buff, value, text] : cases) {
        const Value attributes
            = Value::record({ { buff, Value::record({ { "vl", Value::list({ value }) } }) } });
        const SkillConfig skill(
            Value::record({ { "id", "S13" }, { "desc", "@lv@ @" + String(buff) + ":vl:0@ @none@" },
                { "step", Value::list({ Value::list({ 0, attributes }) }) } }));
        EXPECT_EQ(skill.getFinalDesc(4), "14 " + String(text) + " null") << buff << value;
    }
}

TEST_F(SkillDataTest, growsOnlyWhatAPassiveHas)
{
    // Level 1 counts 3, hence 1 + 3 * 2 = 7. ap0 has no base in ps and stays out.
    const SkillConfig skill(
        json(R"({"id": "S14", "desc": "@hp0@", "ps": {"hp0": 1}, "up": {"hp0": 2, "ap0": 1}})"));
    EXPECT_EQ(writeJson(skill.getFinalPassive(1)), R"({"hp0":7})");
    EXPECT_EQ(skill.getFinalDesc(1), "7");
}

TEST_F(SkillDataTest, knowsCostLevelAndRankOfASkill)
{
    setConstant("skill_up", R"([["1-10", [60, 40]], ["10-25", [140.5, 0]]])");
    setConstant("skill_init_lv", "[1, 5]");
    // Level 10 lies in both ranges and the first wins: 60 * 10 + 40 = 640. Level 11 costs 140.5 *
    // 11 = 1545.5, cut to 1545.
    const std::pair<int, int> costs[] = { { 0, -1 }, { 1, 100 }, { 10, 640 }, { 11, 1545 }, { 26, -1 } };
    for (const auto& [level, cost] : costs)
        EXPECT_EQ(SkillData("S90001", level).getUpCost(), cost) << level;
    SkillData skill("S90002", 7);
    // Index 2 takes the second starting level, 5, so level 7 shows as 7 - 5 + 1 = 3. An index
    // outside the list leaves the level alone.
    const std::pair<int, int> levels[] = { { 0, 7 }, { 1, 7 }, { 2, 3 }, { 9, 7 } };
    for (const auto& [index, shown] : levels) {
        skill.index = index;
        EXPECT_EQ(skill.getLvShow(), shown) << index;
    }
    EXPECT_EQ(SkillData("none").config, nullptr);
    EXPECT_EQ(SkillData("none").getRange(), 0);
}
