/*
 * Checks the arithmetic and the texts of a unit's stat record, including the nested bonus sets hhp
 * and lhp that a record may carry. Records are written as JSON and read in one of two ways: the
 * constructor leaves the nested sets out, while add() and merge() bring them in, so each test
 * picks the helper that suits it. One test pins the random seed, because reading a record can
 * consume a draw.
 */
#include "game/data/Attributes.h"
#include "game/utils/Random.h"
#include "tests/game/data/PlayerTest.h"

using testing::ElementsAre;

class AttributesTest : public PlayerTest {
protected:
    // Nested sets in the text are dropped on this path; use merged() where a test needs them.
    static Attributes stats(std::string_view text) { return Attributes(json(text)); }
    // With its bonus sets.
    static Attributes merged(std::string_view text)
    {
        Attributes result;
        result.add(json(text));
        return result;
    }
};

TEST_F(AttributesTest, roundsToTwoDecimalsThenUp)
{
    // Rounding to two decimals comes first, so 12.004 becomes 12.00 and stays 12, while 12.006
    // becomes 12.01 and goes up to 13. Negative values go up towards zero, NaN counts as 0, and
    // 4294967298, which is 2^32 + 2, wraps to 2.
    const std::pair<double, double> cases[] = { { 12.001, 12 }, { 12.004, 12 }, { 12.006, 13 }, { 12.3, 13 },
        { -0.001, 0 }, { -2.7, -2 }, { std::nan(""), 0 }, { 4294967298, 2 } };
    for (const auto& [stat, whole] : cases) {
        Attributes attributes;
        attributes.mpp = stat;
        // The copy is taken while hhp is still null, so the nesting is one level deep. ceil() has
        // to reach it too.
        attributes.hhp = std::make_unique<Attributes>(attributes);
        attributes.ceil();
        EXPECT_EQ(attributes.mpp, whole) << stat;
        EXPECT_EQ(attributes.hhp->mpp, whole) << stat;
    }
}

TEST_F(AttributesTest, addsBonusSetsWithoutTheirPrimaryStats)
{
    Attributes attributes = stats(R"({"p1": 1, "hp0": "7", "hhp": {"ap0": 5}})");
    EXPECT_EQ(attributes.hp0, 7);
    EXPECT_EQ(attributes.hhp, nullptr);
    // The first argument is a factor: ap0 becomes 3 * 2 = 6 and the nested one 5 * 2 = 10. p1
    // stays 1 outside and 0 inside the set.
    attributes.merge(2, json(R"({"p1": 10, "ap0": 3, "wings": 4, "hhp": {"p1": 9, "ap0": 5}})"), false);
    EXPECT_EQ(attributes.p1, 1);
    EXPECT_EQ(attributes.ap0, 6);
    ASSERT_TRUE(attributes.hhp);
    EXPECT_EQ(attributes.hhp->p1, 0);
    EXPECT_EQ(attributes.hhp->ap0, 10);
    attributes.sub(merged(R"({"hhp": {"ap0": 1}})"));
    EXPECT_EQ(attributes.hhp->ap0, 9);
    // toInt() gives a result without bonus sets, whereas a plain copy keeps them.
    EXPECT_EQ(attributes.toInt().hhp, nullptr);
    EXPECT_TRUE(Attributes(attributes).hhp);
}

TEST_F(AttributesTest, multipliesByRateVectorOrRecord)
{
    Attributes byRate = merged(R"({"p1": 10, "ap0": 40, "lhp": {"ap0": 2}})");
    // A rate is added to the whole, so 0.5 makes 10 into 15, and it applies to primary stats and
    // bonus sets alike.
    byRate.mul(0.5);
    EXPECT_EQ(byRate.p1, 15);
    EXPECT_EQ(byRate.ap0, 60);
    EXPECT_EQ(byRate.lhp->ap0, 3);

    Attributes byVector = stats(R"({"ap0": 4, "dp0": 5})");
    // A stat that is zero in the vector leaves its counterpart alone, so dp0 stays 5.
    byVector.mul(stats(R"({"ap0": 2})"));
    EXPECT_EQ(byVector.ap0, 8);
    EXPECT_EQ(byVector.dp0, 5);

    Attributes byRecord = stats(R"({"ap0": 4, "dp0": 5})");
    // In a record, a zero that is written down does count and clears dp0. Keys that are no stat,
    // and null values, must do no harm.
    byRecord.mul(json(R"({"ap0": 2, "dp0": 0, "sc": 3, "hp0": null})"));
    EXPECT_EQ(byRecord.ap0, 8);
    EXPECT_EQ(byRecord.dp0, 0);

    Attributes byAll = stats(R"({"hp0": 100, "dp0": 5})");
    // Unlike mul(), this multiplies by the zeros as well: dp0 ends as 5 * 0.
    byAll.mulToAttrs(stats(R"({"hp0": 1.5})"));
    EXPECT_EQ(byAll.hp0, 150);
    EXPECT_EQ(byAll.dp0, 0);
}

TEST_F(AttributesTest, countsABonusSetOnlyAtItsLevel)
{
    const Attributes attributes = merged(R"({"ap0": 1, "hhp": {"ap0": 10}, "lhp": {"ap0": 100}})");
    // Level 1 adds lhp, 1 + 100, and level 3 adds hhp, 1 + 10. Levels 0 and 2 give the plain stat.
    const std::pair<int, double> cases[] = { { 0, 1 }, { 1, 101 }, { 2, 1 }, { 3, 11 } };
    for (const auto& [level, value] : cases)
        EXPECT_EQ(attributes.getOneProperty("ap0", level), value) << level;
    EXPECT_EQ(stats(R"({"ap0": 1})").getOneProperty("ap0", 3), 1);
    EXPECT_EQ(attributes.getOneProperty("wings", 3), 0);
}

// Replays depend on each draw.
TEST_F(AttributesTest, drawsOnlyForUnitsThatMayDieSpecially)
{
    struct Case {
        std::string_view record;
        int mark;
        bool draws;
    };
    // The mark needs a draw above blowRondom: 786 passes 785 but not 786. A record whose blowDead
    // is missing or 0 must not draw, or the random numbers after it would shift.
    const Case cases[] = { { R"({"ap0": 1})", 0, false }, { R"({"blowDead": 0, "blowRondom": 1})", 0, false },
        { R"({"blowDead": 1})", 0, true }, { R"({"blowDead": 1, "blowRondom": 999})", 0, true },
        { R"({"blowDead": 1, "blowRondom": 785})", 1, true },
        { R"({"blowDead": 1, "blowRondom": 786})", 0, true } };
    for (const auto& [record, mark, draws] : cases) {
        Random::seed = 82684; // 786 comes next.
        const Attributes attributes = stats(record);
        EXPECT_EQ(attributes.blowDead, mark) << record;
        const int seed = Random::seed;
        EXPECT_EQ(seed != 82684, draws) << record;
        // A clone starts unmarked and takes no draw of its own.
        EXPECT_EQ(attributes.clone().blowDead, 0);
        EXPECT_EQ(Random::seed, seed);
    }
}

TEST_F(AttributesTest, scoresWhatTheWeightsName)
{
    // Only ap0 has both a weight and a plain value, 10 * 2 = 20. dp0 has no weight, and the weight
    // on hhp must not pull the bonus set in.
    setConstant("power", R"({"ap0": 2, "hhp": 5, "sk_a": 7})");
    EXPECT_EQ(merged(R"({"ap0": 10, "dp0": 3, "hhp": {"ap0": 9}})").getPower(), 20);
}

TEST_F(AttributesTest, tellsStatsInTexts)
{
    const Attributes attributes = stats(R"({"p1": 3, "ap0": -4, "cp5": 1.2, "hpp": 9})");
    // The negative ap0 is left out here, and 1.2 is rounded up to 2. getTexts() below does list
    // the negative stat, as "+-4".
    EXPECT_EQ(attributes.getAttrs(), "力量+3\n免伤+2\n");
    // The share is taken from the rounded stat and shown with one decimal: 3 * 0.25 = 0.75 reads
    // 0.8, and 2 * 0.25 reads 0.5.
    EXPECT_EQ(attributes.getAttrs(false, 0.25), "力量 +3    （+0.8）\n免伤 +2    （+0.5）\n");
    EXPECT_THAT(
        attributes.getTexts(), ElementsAre("力量 +3", Tools::getLanguageStr(60010) + " +-4", "免伤+2"));
    // The order of the lines is fixed by the method, not by the record: dp0 comes first although
    // idp0 is written first.
    EXPECT_THAT(stats(R"({"idp0": 1, "dp0": 2})").getHorcruxTexts(),
        ElementsAre(Tools::getLanguageStr(22612) + "+2", Tools::getLanguageStr(22647) + "+1"));
}
