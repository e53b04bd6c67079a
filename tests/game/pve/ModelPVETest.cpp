#include "game/view/panel/pve/MineYield.h"
#include "standin/Feature.h"
#include "tests/game/pve/CampaignFixture.h"

namespace {

constexpr double kDayMs = 86'400'000, kEightHoursMs = 28'800'000;

class Campaign : public CampaignFixture { };

}

TEST_F(Campaign, isPlayedUpToTheFrontier)
{
    // Stages before the frontier are passed and playable, C0012 on it is only playable, and those
    // behind it are neither, like an unknown id.
    setFrontier("B02", 3);
    const struct {
        const char* stage;
        bool isPassed, isPlayable;
    } cases[] { { "C1008", true, true }, { "C1011", true, true }, { "C0012", false, true },
        { "C1013", false, false }, { "C1015", false, false }, { "test_none", false, false } };
    for (const auto& [stage, isPassed, isPlayable] : cases) {
        EXPECT_EQ(pve.checkCombatIdIsPass(stage, ModelPVE::NORMAL), isPassed) << stage;
        EXPECT_EQ(pve.checkCombatIdIsOpen(stage, ModelPVE::NORMAL), isPlayable) << stage;
    }
    // A finished chapter offers a big stage, the frontier's chapter the next one to play, a later
    // chapter nothing. The key joins chapter, stage and mode.
    EXPECT_EQ(pve.getDefaultSelectCombatData("B01")["id"], "C1003");
    EXPECT_EQ(pve.getDefaultSelectCombatData("B02")["only_key"], "B02_C0012_0");
    EXPECT_FALSE(pve.getDefaultSelectCombatData("B03"));
    EXPECT_FALSE(pve.checkBattleCanChange("B02", ModelPVE::ADVANCED))
        << "The normal chapter is not finished.";
    setFrontier("B01", 7);
    // C1003 is passed here, yet its elite form waits for the whole normal chapter.
    EXPECT_FALSE(pve.checkCombatIdIsOpen("C1003", ModelPVE::ADVANCED));
}

TEST_F(Campaign, endsBeyondItsLastChapter)
{
    // A finished campaign stands one chapter past the last, B04. No stage is left there, and at
    // both ends the neighbouring chapter is the chapter itself.
    setFrontier("B05", 0);
    EXPECT_TRUE(pve.checkBattleIdIsMaxAtAll("B05"));
    EXPECT_TRUE(pve.checkBattleIdIsFinished("B04", ModelPVE::NORMAL));
    EXPECT_EQ(pve.getUserBattleId(ModelPVE::NORMAL)["combat_ID"], "");
    EXPECT_EQ(pve.getAfterBattleId("B04"), "B04");
    EXPECT_EQ(ModelPVE::getPreBattleId("B01"), "B01");
}

TEST_F(Campaign, keepsStarsAndTriesByBigStage)
{
    // Replaces the whole entry of B01, so only mode 1, the elite one, has stars. C1004 reads place
    // 2 of both lists: 1 star and 3 - 2 = 1 try left. The small stage C0005 has no place, -1, and
    // keeps all 3.
    user.attrs["combat_info"].set(
        "B01", json(R"({"1": {"score": [3, 3, 1, 3, 3], "count": [0, 0, 2, 0, 0]}})"));
    EXPECT_EQ(pve.getCombatInfoByID("C1004", ModelPVE::ADVANCED)["star"], 1);
    EXPECT_EQ(pve.getLastCount("C1004", ModelPVE::ADVANCED), 1);
    EXPECT_EQ(pve.getLastCount("C0005", ModelPVE::ADVANCED), 3);
    EXPECT_EQ(pve.getIndexByBigCombat("C0005"), -1);
    EXPECT_EQ(pve.getIndexByBigCombat("C1010", "B01"), 4);
    EXPECT_FALSE(pve.checkFullStarPass("B01", ModelPVE::ADVANCED));
    EXPECT_FALSE(pve.checkFullStarPass("B01", ModelPVE::NORMAL));
    EXPECT_TRUE(pve.checkFullStarPass("B02", ModelPVE::NORMAL));
}

TEST_F(Campaign, countsActivitiesEightHoursEarlier)
{
    game.cfg_PloySystemSimple = Value::record({ { "sale",
        Value::record(
            { { "start_time", Value::date(kNow) }, { "end_time", Value::date(kNow + kDayMs) } }) } });
    for (const auto& [ms, isOn] :
        { std::pair(-1.0, false), { 0, true }, { kDayMs - 1, true }, { kDayMs, false } }) {
        // The table's times are met eight hours early. The start belongs to the sale and the end
        // does not: one millisecond before the end it is on, at the end off.
        game.serverTime = kNow - kEightHoursMs + ms;
        EXPECT_EQ(pve.checkCombatIsInActivity("C1003", ModelPVE::NORMAL, "sale"), isOn) << ms;
        EXPECT_FALSE(pve.checkCombatIsInActivity("C1025", ModelPVE::NORMAL, "sale"));
    }
}

TEST_F(Campaign, findsADungeonsNextDay)
{
    // Weeks start on Sunday. On Saturday, January 3, a dungeon of Sundays opens in 1 day, on the
    // 4th; on that Sunday, one of Saturdays opens in 6, on the 10th. Without any day the answer is
    // 7 and no text.
    const struct {
        int daysAfterThursday;
        const char* week;
        int days;
        String text;
    } cases[] { { 2, "[1,0,0,0,0,0,0]", 1, msg(30268, { 1, 4 }) },
        { 3, "[0,0,0,0,0,0,1]", 6, msg(30268, { 1, 10 }) }, { 0, "[0,0,0,0,0,0,0]", 7, "" } };
    for (const auto& [later, week, days, text] : cases) {
        game.serverTime = kNow + later * kDayMs;
        pve.cycleSel = Value::record({ { "unlock", 0 }, { "week_day", json(week) } });
        EXPECT_EQ(pve.getOPenTimeInt(), days);
        EXPECT_EQ(pve.getOPenTime(), text);
    }
}

TEST_F(Campaign, marksTheDungeonsWhileOneIsReady)
{
    game.serverTime = kNow + 2 * kDayMs; // P02 and P03 open on Saturdays.
    const auto coolDown = [this](const char* id) {
        user.attrs["cycle_pve_t"].set(id, Value::record({ { "time", Value::date(game.serverTime + 1) } }));
    };
    // A dungeon is ready when it is open today, has cooled down and has tries left; one is enough
    // for the mark. A single millisecond of cooling still counts.
    coolDown("P02");
    EXPECT_TRUE(pve.checkGraveTag());
    coolDown("P03");
    EXPECT_FALSE(pve.checkGraveTag());
    user.attrs["cycle_pve_t"].erase("P02");
    EXPECT_TRUE(pve.checkGraveTag());
    user.attrs["cycle_pve_count"].set("P02", 2);
    EXPECT_FALSE(pve.checkGraveTag());
}

TEST_F(Campaign, givesEachRankItsGift)
{
    // The ranges overlap: 5 takes its exact entry before "2-12", and 11 takes "2-12" before
    // "10-30", though that is written first. Ranks in no range, 1 and 31, fall to "-1".
    pve.pvpConfig = json(R"({"pvp_gift": {"10-30": {"mark": 3}, "2-12": {"mark": 2}, "5": {"mark": 1},
        "-1": {"mark": 4}}})");
    for (const auto& [rank, mark] : { std::pair(5, 1), { 11, 2 }, { 30, 3 }, { 31, 4 }, { 1, 4 } })
        EXPECT_EQ(pve.getRankGiftMark(rank), mark) << rank;
}

TEST_F(Campaign, countsAMineTeamUpToTheStandard)
{
    game.cfg_Vip = {};
    game.cfg_SystemSimple.set(
        "grave", json(R"({"teamlv_standard": {"1-44": 9, "45-50": 1000}, "output_base": 0.5,
        "detail": {"60": [0, 0, 2, 10]}, "output_type": {"gold": 1, "horcrux_money": 0.1}, "output_double": 1})"));
    model<ModelGraveOre>().currentId = "60";
    const Value teams = json(R"([[["A001"], ["A002"]], [["A003", "A004"], []], [["A005", "A006"], []]])");
    user.attrs.set("grave_use_count", Value::record());
    EXPECT_EQ(MineYield::of(teams).gold, 14242);
    // One use, as many as output_double, halves the gold from 14242 to 7121. A tenth of that,
    // 712.1, comes out as 713.
    user.attrs["grave_use_count"].set("60", 1);
    EXPECT_EQ(MineYield::of(teams).gold, 7121);
    EXPECT_EQ(MineYield::of(teams).relicMoney, 713);
}

TEST_F(Campaign, carriesAPlayerThroughEveryGateInOnePass)
{
    Player player(World::sample().tables());
    player.createRole("阿灯", "A900");
    for (const Value& chapter : pve.getBattleInfoFromCfg().items()) {
        // Checked before the chapter is played: the stages so far must have given enough levels,
        // with none repeated.
        EXPECT_GE(player.lv(), chapter["unlock_lv"].toInt()) << chapter["battleId"].toText();
        const Value stages = chapter["combat"];
        EXPECT_EQ(pve.getIndexByBigCombat(stages[stages.size() - 1].toText()), 4)
            << "The strip has five slots.";
        for (int index = 0; index < stages.size(); ++index) {
            const Value battle = Value::record({ { "bid", chapter["battleId"] }, { "index", index },
                { "myteam", json(R"([["A900"], []])") }, { "sign", 1 }, { "score", 3 } });
            Feature::find("user.pk_combat_main_init")(player, battle);
            Feature::find("user.pk_combat_main")(player, battle);
        }
    }
    EXPECT_TRUE(pve.checkBattleIdIsMaxAtAll(player.attrs()["combat"][0].toText()));
    // A gate may be written as a negative number; its size is the level.
    for (const auto& [id, gate] : systemConstant("unlock").entries())
        EXPECT_GE(player.lv(), std::abs(gate[0].toInt())) << id.toText();
}
