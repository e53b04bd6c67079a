/*
 * Checks what the user model answers about campaign progress, item drops and shops, using small
 * tables written as JSON. SetUp gives two config tables and one user, and a test adds constants,
 * attributes or a server time where it needs them. The model reads that shared state afresh on a
 * call, so an expectation often rests on what the lines before it left behind, and their order
 * matters.
 */
#include "game/data/ModelUser.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/shop/MadmanShopData.h"
#include "platform/app/Clock.h"
#include "tests/game/data/PlayerTest.h"

namespace {

class CampaignTest : public PlayerTest {
protected:
    void SetUp() override
    {
        // The chapters stand out of id order here. B03 at index 2 and B10 at index 3 therefore
        // show that chapters are ranked by id, not by their place in the table.
        game.cfg_Battle = json(R"({"B02": {"combat": ["C0003", "C1002"]}, "B10": {"combat": ["C1010"]},
            "B01": {"combat": ["C0001", "C1001", "C0002", "C1003"]}, "B03": {"combat": ["C0004", "C0005", "C1004"]}})");
        game.cfg_Combat = json(R"({
            "C0001": {"show_reward": ["EQ1101"]},
            "C1001": {"res": "a", "show_reward": ["EQ1101", "I0101", "EQ1101"], "advanced_reward": [[{"I2001": 1}], [{"I2001": 2}]]},
            "C1003": {"res": "b", "show_reward": ["I2001"]},
            "C1002": {"res": "c", "show_reward": ["EQ1101"], "advanced_reward": [[{"I2002": 1}], [{"I2001": 1}]]}})");
        // A frontier is a chapter and a position in it: ["B03", 2] means positions 0 and 1 of B03
        // are passed. The elite campaign keeps its own, here at position 1 of B01.
        user.setUserData(json(R"({"uid": "u1", "zone": "1", "lv": 20, "vip_lv": 5,
            "attrs": {"combat": ["B03", 2], "combat_advanced": ["B01", 1]}})"));
    }
    // Flattens the drop rows to "chapter stage:type " so that order and duplicates show in one
    // comparison. Type 0 comes from show_reward and type 1 from advanced_reward.
    String sources(const char* item)
    {
        String list;
        for (const Value& source : user.getItemDropOut(item).items())
            list += source["b"]["id"].toText() + source["c"]["id"].toText() + ":" + source["type"].toText()
                + " ";
        return list;
    }
};

}

TEST_F(CampaignTest, comparesStagesWithTheFrontier)
{
    EXPECT_EQ(user.getUserBattleIdIndex(), 2);
    struct Case {
        const char *chapter, *stage;
        int mode;
        bool isPassed;
    };
    // C0005 is at position 1 of B03, below the frontier's 2, so it is passed; C1004 at position 2
    // is not. Mode 1 measures against the elite frontier, where C0001 at 0 is passed and C1001 at
    // 1 is not.
    const Case cases[] = {
        { "B02", "C1002", 0, true },
        { "B03", "C0005", 0, true },
        { "B03", "C1004", 0, false },
        { "B10", "C1010", 0, false },
        { "B01", "C0001", 1, true },
        { "B01", "C1001", 1, false },
    };
    for (const Case& one : cases)
        EXPECT_EQ(user.isCombatPass(one.chapter, one.stage, one.mode), one.isPassed) << one.stage;
    EXPECT_EQ(user.getBattleIndexById("B10"), 3);
    EXPECT_EQ(user.getBattleIndexById("B04"), -1);
}

TEST_F(CampaignTest, opensTheEliteCampaignBehindItsChapter)
{
    // Element 10 names the chapter that has to lie behind the frontier.
    setConstant("combat_advanced", R"([3, 0, 0, 0, 0, 0, 0, 0, 0, 0, "B02"])");
    for (const auto& [chapter, isOpen] : { std::pair("B02", false), std::pair("B03", true) }) {
        // Only the chapter changes, the position stays 2. B02 has two stages, so even a frontier
        // past its last stage keeps the elite campaign shut until the chapter itself moves on.
        user.attrs["combat"].set(0, chapter);
        EXPECT_EQ(user.isAdvancedBattleOpen(), isOpen) << chapter;
    }
}

TEST_F(CampaignTest, countsEliteTriesOfTheChosenBigStage)
{
    setConstant("combat_advanced", "[3]");
    model<ModelPVE>().battleId = "B01";
    // The answer depends on the stage selected in ModelPVE as well as on the position passed in,
    // so both are set together.
    const auto left = [&](const char* selected, int position) {
        model<ModelPVE>().select = Value::record({ { "id", selected } });
        return user.getCombatCountById("B01", position);
    };
    EXPECT_EQ(left("C1003", 3), 99) << "The chapter has no record yet.";
    user.attrs.set("combat_info", json(R"({"B01": {"0": {"score": [3, 1]}, "1": {"count": [1, 2]}}})"));
    // C1003 is the second big stage of B01, so its tries are element 1 of "count": 3 allowed less
    // 2 used leaves 1.
    EXPECT_EQ(left("C1003", 3), 1);
    EXPECT_EQ(left("C0002", 3), 3) << "No big stage is chosen.";
    EXPECT_EQ(left("C0001", 0), 99) << "A small stage.";
    EXPECT_EQ(user.getCombatStar("B01", 0, 1), 1);
    EXPECT_EQ(user.getCombatStar("B02", 0, 1), 0);
}

TEST_F(CampaignTest, listsWhereAnItemDrops)
{
    // C1001 names the item twice but gives one row, and the small stage C0001 gives none although
    // it shows the item too.
    EXPECT_EQ(sources("EQ1101"), "B01C1001:0 B02C1002:0 ");
    EXPECT_EQ(sources("I2001"), "B01C1001:1 B02C1002:1 ");
    EXPECT_EQ(sources("I9999"), "");
    // Writing to a returned row must not reach the config table, which later lookups still read.
    user.getItemDropOut("EQ1101")[0]["b"].set("combat", 0);
    EXPECT_EQ(game.cfg_Battle["B01"]["combat"].size(), 4) << "The rows are the caller's.";
}

TEST_F(CampaignTest, countsTheStayOfAMerchantDown)
{
    game.cfg_Client = json(R"({"is_vip": 1})");
    game.cfg_Shop = json(R"({"shop_dog": {"unlock_lv": [16, 2], "duration": 60, "vip_no_duration": 8}})");
    game.serverTime = 1e12;
    // Leaves level, VIP level and start time in the user, so the isCanShowRandomShop calls below
    // judge the state of the latest stay().
    const auto stay = [&](int level, int vip, Value since) {
        user.lv = level;
        user.vip_Lv = vip;
        user.attrs.set("shop", Value::record({ { "shop_dog", Value::record({ { "st", since } }) } }));
        return user.computeRandomShopLeaveTime("shop_dog");
    };
    // The extra 400 ms leave 1799.6 of the 3600 seconds, which are reported as 1800.
    const Value halfAnHour = Value::date(1e12 - 30 * 60'000 - 400),
                twoHours = Value::date(1e12 - 120 * 60'000);
    EXPECT_EQ(stay(20, 5, halfAnHour), 1800);
    EXPECT_TRUE(user.isCanShowRandomShop("shop_dog"));
    EXPECT_EQ(stay(20, 5, twoHours), -3600);
    EXPECT_FALSE(user.isCanShowRandomShop("shop_dog"));
    // Level 15 misses the 16 of unlock_lv, and VIP 1 in the next line misses its 2; either gives 0
    // although time is left.
    EXPECT_EQ(stay(15, 5, halfAnHour), 0);
    EXPECT_EQ(stay(20, 1, halfAnHour), 0);
    // Without a start time VIP 7 gets 0, while VIP 8 reaches vip_no_duration and needs no start
    // time.
    EXPECT_EQ(stay(20, 7, {}), 0);
    EXPECT_EQ(stay(20, 8, {}), ModelUser::kStaysForGood);
    EXPECT_TRUE(user.isCanShowRandomShop("shop_dog"));
    EXPECT_FALSE(user.isCanShowRandomShop("shop_businessmen"));
    game.cfg_Shop["shop_dog"].erase("unlock_lv");
    EXPECT_EQ(stay(20, 5, halfAnHour), 0);
}

TEST_F(CampaignTest, listsTheOffersOfTheArtifactMerchant)
{
    EXPECT_EQ(user.getMadmanShopList().size(), 0);
    game.cfg_God = json(R"({"G0001": {"coin": 300}})");
    user.attrs.set("madman_shop", json(R"({"god": [["A001", "G0001", 0], ["A002", "G0001", 1]]})"));
    const Value offers = user.getMadmanShopList();
    ASSERT_EQ(offers.size(), 2);
    // The third element of an offer is its bought mark; the price is looked up in cfg_God by the
    // second.
    EXPECT_TRUE(offers[1].as<MadmanShopData>()->isbuy);
    EXPECT_EQ(offers[1].as<MadmanShopData>()->coin, 300);
}

TEST_F(CampaignTest, raisesThePriceOfARefreshUpToTheLast)
{
    game.cfg_Shop = json(R"({"shop_normal": {"refresh_price": ["mark", [10, 20, 50]]}, "shop_new": {}})");
    // The number of refreshes used is the index into the price list, and an index past its end
    // takes the last price: 5 gives 50.
    for (const auto& [used, price] :
        { std::pair(0, 10), std::pair(1, 20), std::pair(2, 50), std::pair(5, 50) }) {
        user.setShopRefreshCount(used);
        EXPECT_EQ(user.getShopRefreshCost(), price) << used;
    }
    EXPECT_EQ(user.getShopRefreshCostType(), "mark");
    EXPECT_EQ(user.getShopRefreshCost("shop_new"), 0);
}

TEST_F(CampaignTest, waitsForTheNextRefreshHour)
{
    game.cfg_Shop = json(R"({"shop_normal": {"refresh_time": [9, 21]}})");
    // At 22:30 both hours have gone by, so the wait runs to 9:00 tomorrow: 10.5 hours, or 37,800
    // seconds. At 9:00 sharp that hour no longer counts and the wait is the 12 hours to 21:00.
    for (const auto& [hour, minute, seconds] : { std::tuple(22, 30, 37'800), std::tuple(8, 15, 2'700),
             std::tuple(12, 0, 32'400), std::tuple(9, 0, 43'200) }) {
        game.serverTime
            = Clock::instant({ .year = 2026, .month = 1, .day = 1, .hour = hour, .minute = minute });
        Clock::setNow(game.serverTime);
        EXPECT_EQ(user.getShopRefreshTimeNext(), seconds) << hour << ":" << minute;
    }
}
