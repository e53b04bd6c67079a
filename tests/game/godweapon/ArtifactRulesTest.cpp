/*
 * Checks the rules for artifacts and their quests on a table of three artifacts and three heroes,
 * small enough to work out by hand. Each test sets what the player owns and then asks the models
 * for lists, prices or the reason of a refusal. Both models are shared and read the user's current
 * state, so that state has to be set before they are asked.
 */
#include "game/base/Shorthand.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/ModelGodTask.h"
#include "tests/game/data/PlayerTest.h"

using testing::ElementsAre;

class ArtifactRulesTest : public PlayerTest {
protected:
    ArtifactRulesTest()
    {
        // Drops what an earlier test left in the shared model, before the new tables are set. The
        // references below are already bound when this body runs.
        artifacts.clear();
        setConstant("god", R"({"price": ["I4608", [0, 2, 5]], "price_up": ["I4610", [1, 2, 3]],
            "attr": [1, 1.2, 1.5, 2], "recast": [0.25, 0.3, 0.5, 1]})");
        game.cfg_God
            = json(R"({"G1": {"attr": {"ap0": 0.05}, "coin": 99, "price_up": 1.5}, "G2": {}, "G3": {}})");
        game.cfg_Avatar = json(R"({"A1": {"gods": ["G3", "G2", "G1"]}, "A2": {"gods": ["G1"]}, "A3": {}})");
        game.cfg_godTask = json(R"({
            "G1": [{"type": "avatar_num", "need": 2, "gift": {"a": 1, "b": 4}}, {"type": "avatar_rank", "need": [6, 1]}],
            "G2": [{"type": "avatar_star", "need": [1, 3]}], "G3": [{"type": "avatar_num", "need": 1}]})");
        user.avatars = json(R"({"A1": {}})");
    }
    // Takes the stars by artifact id; an artifact with 0 stars is owned, one without an entry is
    // not.
    void own(std::string_view stars) { user.attrs.set("god", json(stars)); }
    static std::vector<String> ids(const Value& records)
    {
        std::vector<String> result;
        for (const Value& record : records.items())
            result.push_back(record["god_id"].toText());
        return result;
    }

    ModelGodMain& artifacts = model<ModelGodMain>();
    ModelGodTask& quests = model<ModelGodTask>();
};

TEST_F(ArtifactRulesTest, listsBeginWithTheMostStars)
{
    artifacts.godId_Select_Func = "G2";
    EXPECT_TRUE(artifacts.getOwnGodArr().isEmpty());
    EXPECT_FALSE(artifacts.checkStarAndCastIsOpen());
    own(R"({"G1": 2, "G2": 0, "G3": 1})");
    EXPECT_THAT(ids(artifacts.getOwnGodArr()), ElementsAre("G1", "G3", "G2"));
    // The page is the place of the selected G2 in the list of owned artifacts. When it isn't
    // owned, as further below, the first page is taken.
    EXPECT_EQ(artifacts.getPageIndexInit(), 2);
    EXPECT_EQ(artifacts.getGodMaxLvByAId("A1"), 2);
    own(R"({"G1": 0})");
    EXPECT_EQ(artifacts.getPageIndexInit(), 0);
    // The owned artifact comes first; the other two keep the order of the hero's table.
    EXPECT_THAT(ids(artifacts.getUserGodsByAId("A1")), ElementsAre("G1", "G3", "G2"));
    EXPECT_TRUE(artifacts.getUserGodsByAId("A3").isEmpty());
}

TEST_F(ArtifactRulesTest, aSummonTellsTheFirstThingInItsWay)
{
    const struct {
        const char *owned, *heroes;
        int stones, refusal;
    } cases[] {
        { "{}", R"({"A1": {}})", 0, 0 },
        { R"({"G1": 0, "G2": 0})", R"({"A1": {}, "A2": {}})", 4, 22024 },
        { R"({"G1": 0, "G2": 0})", R"({"A1": {}, "A2": {}})", 5, 0 },
        { R"({"G1": 0, "G2": 0, "G3": 0})", R"({"A1": {}})", 0, 22011 },
        { R"({"G1": 0})", R"({"A2": {}, "A3": {}})", 9, 22029 },
    };
    for (const auto& [owned, heroes, stones, refusal] : cases) {
        own(owned);
        user.avatars = json(heroes);
        user.bag.set("I4608", stones);
        EXPECT_EQ(artifacts.summonRefusal().value_or(""), refusal ? msg(refusal) : "") << owned << stones;
    }
}

TEST_F(ArtifactRulesTest, aStarCostsWhatItsFactorSays)
{
    own(R"({"G1": 2})");
    const Value record = artifacts.getOwnGodArr()[0];
    record["config"].set("price_up", 1.1);
    // Index 2 is the price for an artifact that has 2 stars. Rounding up the inexact product would
    // give 56.
    artifacts.getAllGodConfig()["price_up"][1].set(2, 50);
    EXPECT_EQ(artifacts.starCost(record), 55) << "Though 50 × 1.1 is a little more.";
}

TEST_F(ArtifactRulesTest, aStarNeedsLevelAndStones)
{
    own(R"({"G1": 2})");
    const Value record = artifacts.getOwnGodArr()[0];
    // 3 × 1.5 is 4.5 and rounds up to 5, while the recast costs 99 × 0.5 = 49.5 and rounds down to
    // 49. The bonus is 0.05 × 1.2, and the gain is 0.05 × (2 - 1.5).
    EXPECT_EQ(artifacts.starCost(record), 5);
    EXPECT_EQ(artifacts.recastPrice(record), 49);
    EXPECT_EQ(artifacts.bonusText(record, 1), "6.0%");
    EXPECT_EQ(artifacts.gainText(record), "2.5%");

    user.lv = 29;
    user.bag.set("I4610", 4);
    // Level and stones are both short here, and the level is told first.
    EXPECT_EQ(artifacts.starRefusal(record), msg(35158, { 30 }));
    user.lv = 30;
    EXPECT_EQ(artifacts.starRefusal(record), msg(22024));
    user.bag.set("I4610", 5);
    EXPECT_EQ(artifacts.starRefusal(record), std::nullopt);
    // Three stars are the most, and that is refused although level and stones would do.
    record.set("god_lv", 3);
    EXPECT_EQ(artifacts.starRefusal(record), msg(22002));
}

TEST_F(ArtifactRulesTest, questsToClaimComeFirstAndFinishedOnesGo)
{
    // A state holds the step and the progress by artifact. checkGodTaskCanUse drops what has no
    // quest left, and handleGodTaskArr sorts the rest. The state stays set, so the checks after
    // each call refer to it.
    const auto rows = [this](std::string_view state) {
        user.god_task = json(state);
        return ids(quests.handleGodTaskArr(quests.checkGodTaskCanUse(user.god_task)));
    };
    // G1 has 1 of 2 and G2 has 2 of 3, so neither can be claimed; G9 is in no table and is
    // dropped.
    EXPECT_THAT(rows(R"({"G1": [0, 1], "G2": [0, 2], "G9": [0, 9]})"), ElementsAre("G2", "G1"));
    EXPECT_FALSE(quests.checkShowGodTaskTag());
    EXPECT_THAT(rows(R"({"G1": [0, 2], "G2": [0, 2], "G3": [0, 1]})"), ElementsAre("G3", "G1", "G2"));
    EXPECT_TRUE(quests.checkShowGodTaskTag());
    EXPECT_FALSE(quests.checkTaskByGidIsFinish("G1"));
    // Where need is a pair, the second number is the count, so 1 is enough for G1. G2 is past its
    // single step and finished, and a step of -1 is dropped too.
    EXPECT_THAT(rows(R"({"G1": [1, 1], "G2": [1, 9], "G3": [-1, 9]})"), ElementsAre("G1"));
    EXPECT_TRUE(quests.checkTaskByGidCanGet("G1"));
    EXPECT_FALSE(quests.checkTaskByGidCanGet("G2"));
    EXPECT_TRUE(quests.checkTaskByGidIsFinish("G2"));
    // Each gift keeps an entry of its own, even though both have the same id. As text, the two
    // lists are compared by content.
    EXPECT_EQ(writeJson(quests.getreward("G1", 0)),
        writeJson(json(R"([{"id": "god_wash", "count": 1}, {"id": "god_wash", "count": 4}])")));
}
