/*
 * Checks the timing and payout rules of the mine and robbery model with worked numbers. The
 * fixture writes raw records into the user's attributes, with start times counted back from the
 * test clock, and the model derives its state from them when asked. Tests therefore change one
 * attribute between two questions and expect the answer to follow.
 */
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "tests/game/GameTest.h"
#include "tests/game/JsonText.h"

namespace {

using Amounts = ModelGraveOre::Amounts;

class MineRules : public GameTest {
protected:
    // Fractions count: 10.5 gives a start 630,000 ms before kNow, and a negative value a start in
    // the future.
    static Value ago(double minutes) { return Value::date(kNow - minutes * 60'000); }
    void mineFor(double minutes, int duration, const char* output = R"({"gold": 100})")
    {
        user.attrs.set("grave",
            Value::record({ { "mode", duration }, { "t", ago(minutes) }, { "output", json(output) } }));
    }

    ModelGraveOre& mines = model<ModelGraveOre>();
};

}

TEST_F(MineRules, robbersTakeTheirShareButLeaveTheMinimum)
{
    // The full output is 100 gold in 1000 minutes. Two robberies take 40 of a full mine, but
    // nothing from the 50 of a half-run one. One minute earns 0.1 and is rounded up to 1, while 70
    // minutes must give 7, although 0.07 * 100 lies slightly above 7 in doubles.
    const struct {
        double minutes;
        int robberies, gold;
    } cases[] { { 1000, 2, 60 }, { 500, 2, 50 }, { 1, 0, 1 }, { 70, 0, 7 }, { 5000, 0, 100 }, { -5, 0, 0 } };
    for (const auto& [minutes, robberies, gold] : cases) {
        mineFor(minutes, 1000);
        mines.beRobberyNum = robberies;
        EXPECT_EQ(mines.getCurGet().at(0).num, gold) << minutes;
    }
}

TEST_F(MineRules, extrasStandApartAndWhole)
{
    // Half the time has passed, so 11 horcrux_money stands at 5.5: the current amount rounds it
    // up, the speed rounds it down.
    mineFor(60, 120, R"({"I4609": 3, "horcrux_money": 11, "coin": 9, "gold": 100})");
    EXPECT_EQ(mines.getCurGet(), (Amounts { { "gold", 50 }, { "horcrux_money", 6 } }));
    EXPECT_EQ(mines.getCreateSpeed(), (Amounts { { "gold", 50 }, { "horcrux_money", 5 } }));
    EXPECT_EQ(mines.getExtraGet(), (Amounts { { "coin", 9 }, { "I4609", 3 } }));
    mineFor(1, 30);
    EXPECT_EQ(mines.getCreateSpeed(), (Amounts { { "gold", 0 } }));
}

TEST_F(MineRules, aMineRunsItsTime)
{
    EXPECT_EQ(mines.getCurrentFindType(), "grave_find_start");
    const struct {
        double minutes;
        const char *state, *left;
        bool mayGiveUp;
    } cases[] {
        { 10, "grave_find_ing", "50:00", false },
        { 10.5, "grave_find_ing", "49:30", true },
        { 60, "grave_find_end", "00:00", true },
    };
    for (const auto& [minutes, state, left, mayGiveUp] : cases) {
        mineFor(minutes, 60);
        EXPECT_EQ(mines.getCurrentFindType(), state);
        EXPECT_EQ(mines.getLastTimeNum(), left);
        EXPECT_EQ(mines.getUserIsCanBackFromFind(), mayGiveUp);
    }
    // A mine without a start time still counts as running, but has no clock and no progress.
    user.attrs["grave"].erase("t");
    EXPECT_EQ(mines.getCurrentFindType(), "grave_find_ing");
    EXPECT_EQ(mines.getLastTimeNum(), "");
    EXPECT_EQ(mines.getCreateTimeRate(), 0);
}

TEST_F(MineRules, theFirstMinesOfADurationPayDouble)
{
    mines.getGraveCfg().set("output_double", 3);
    // With a limit of 3, two uses still leave a double for "60", and one such duration is enough
    // for checkHaveDouble.
    user.attrs.set("grave_use_count", json(R"({"60": 2, "120": 3, "480": 3})"));
    EXPECT_EQ(mines.getFindGetDouble("60"), 2);
    EXPECT_EQ(mines.getFindGetDouble("120"), 1);
    EXPECT_TRUE(mines.checkHaveDouble());
    user.attrs["grave_use_count"].set("60", 3);
    EXPECT_FALSE(mines.checkHaveDouble());
}

TEST_F(MineRules, theFirstTeamThatStandsIsAttacked)
{
    EXPECT_TRUE(mines.checkRequireServer());
    // Team 1 has no p left and team 2 is marked "o", so 3 comes before 10: the keys are compared
    // as numbers, not as text.
    user.attrs.set("grave_battle",
        json(R"({"team": {"10": {"p": 1}, "3": {"p": 4000}, "1": {"p": 0}, "2": {"p": 5000, "o": true}}})"));
    EXPECT_EQ(mines.getCanBattleIndex(), 3);
    mines.target()["team"]["3"].set("o", true);
    mines.target()["team"]["10"].set("o", true);
    EXPECT_EQ(mines.getCurrentRobberyType(), "grave_robbery_start");
}

TEST_F(MineRules, aBattleReplacesTheSearchsTimeLimit)
{
    user.attrs.set("grave_battle", Value::record({ { "search_t", ago(10) } }));
    EXPECT_TRUE(mines.checkSearchTeamIsOver());
    // Once battle_t is set, the search that ran out after 10 minutes no longer counts as over. The
    // battle's own limit is reached at exactly 30 minutes.
    mines.target().set("battle_t", ago(29));
    EXPECT_FALSE(mines.checkSearchTeamIsOver());
    EXPECT_FALSE(mines.checkBattleTimeIsOver());
    mines.target().set("battle_t", ago(30));
    EXPECT_TRUE(mines.checkBattleTimeIsOver());
}

TEST_F(MineRules, searchesGrowDearerAndBattlesRunOut)
{
    user.attrs.set("grave_search_count", 7);
    EXPECT_EQ(mines.getRobberyPayNum(), 1000);
    game.cfg_Vip = json(R"({"0": {"grave_battle_count": 9}, "1": {"grave_battle_count": 1}})");
    user.attrs.set("grave_battle_count", 5);
    EXPECT_TRUE(mines.checkCanRobbery());
    user.vip_Lv = 1;
    EXPECT_FALSE(mines.checkCanRobbery());
}
