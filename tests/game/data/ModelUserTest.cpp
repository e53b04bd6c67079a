/*
 * Checks how the user model takes in server replies and what it derives from them. A reply is a
 * delta: setData merges it into the user, or replaces whole tables, and may raise toasts, level
 * notices and task progress on the way. getRewards reads the same kind of delta without applying
 * it and tells the difference from what is held. Most tests therefore start from the numbers in
 * SetUp and compare before and after. The last one feeds malformed replies and tables to both
 * sides.
 */
#include "game/data/ModelUser.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipData.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/task/ModelTask.h"
#include "tests/game/data/PlayerTest.h"

namespace {

class ModelUserTest : public PlayerTest {
protected:
    void SetUp() override
    {
        user.setUserData(
            json(R"({"uid": "u1", "zone": "1", "name": "小满", "leader": "A900", "lv": 10, "exp": 5,
            "vip_lv": 3, "gold": 100, "coin": 50, "mark": 7, "attrs": {}, "bag": {"I4200": 2},
            "task": {"level_up_v": [0, 10, 1], "avatar_num": [0, 1, 1]},
            "avatars": {"A900": {"lv": 10, "exp": 20, "star": 1, "rank": 1}}})"));
    }

    // Parses a fresh delta for the call, which matters because setData takes keys out of the one
    // it is given.
    void apply(std::string_view delta, bool isGift = false, bool isAllSet = false)
    {
        user.setData(json(delta), isGift, isAllSet);
    }
};
}

TEST_F(ModelUserTest, tellsWhatADeltaGainedOnlyWhenAsked)
{
    struct Case {
        const char* delta;
        bool isGift, isAllSet;
        String toast;
    };
    // The cases build on one another, since deltas that show no toast are applied too: gold goes
    // 100, 150, 250, 350, 349. Only a gain is told, so the last step is silent, and so is the bag
    // going from 2 to 1. From there 4 is a gain of 3.
    const Case cases[] = {
        { R"({"gold": 150})", true, false, "获得50银钱" },
        { R"({"gold": 250})", false, false, "" },
        { R"({"gold": 350})", true, true, "" },
        { R"({"gold": 349})", true, false, "" },
        { R"({"bag": {"I4200": 1}})", true, false, "" },
        { R"({"bag": {"I4200": 4}})", true, false, "获得" + Tools::getName("I4200") + " ×3" },
        { R"({"avatars": {"A900": {"lv": 10, "exp": 32}}})", true, false, "英雄经验+12" },
        { R"({"avatars": {"A910": {"lv": 1}}})", true, false, "获得小满 ×1" },
    };
    for (const Case& one : cases)
        EXPECT_EQ(toastOf([&] { apply(one.delta, one.isGift, one.isAllSet); }), one.toast) << one.delta;
}

TEST_F(ModelUserTest, raisesTheLevelNoticeOnceForTheSameDelta)
{
    const auto notices = countEvents(MainEvent::UPDATE_LVUP);
    // One Value serves both rounds, so the second sees what the first left of it.
    const Value delta
        = json(R"({"exp": 3, "lv": 12, "vip_exp": 9, "vip_lv": 5, "energy": 1000, "energy_extra": 4})");
    for (int times = 0; times < 2; ++times) { // A command may apply the same reply twice.
        user.setData(delta);
        EXPECT_EQ(user.lv, 12);
        EXPECT_EQ(user.vip_Lv, 5);
        EXPECT_EQ(user.attrs["energy_extra"].toInt(), 4);
    }
    // lv, vip_lv and energy_extra were consumed. The second round thus has no level to compare and
    // cannot raise a second notice, while the levels of the first stay in place.
    EXPECT_THAT(delta.keys(), testing::ElementsAre("exp", "vip_exp", "energy"));
    EXPECT_EQ(user.lvOld, 10);
    // The task for reaching a level follows the new level.
    EXPECT_EQ(user.task["level_up_v"][1].toInt(), 12);
    EXPECT_EQ(*notices, 1);
    EXPECT_TRUE(user.isVipLevelUp) << "The payment flow has still to tell.";
}

TEST_F(ModelUserTest, keepsLevelsWhereSumsWithThemHold)
{
    // These are the ends of the int range, where adding or subtracting one level would overflow.
    // Levels are held between 0 and 1,000,000 instead.
    for (const char* level : { "-2147483648", "2147483647" }) {
        const String levels = "{\"exp\": 1, \"vip_exp\": 1, \"lv\": " + String(level)
            + ", \"vip_lv\": " + level + ", \"avatars\": {\"A900\": {\"lv\": " + level + "}}}";
        apply(levels);
        // The hero is read from a new parse, so the limit is seen in WarriorData itself and not
        // only in setData.
        for (const int kept : { user.lv, user.vip_Lv, WarriorData(json(levels)["avatars"]["A900"]).lv }) {
            EXPECT_GE(kept, 0);
            EXPECT_LE(kept, 1'000'000);
        }
    }
}

TEST_F(ModelUserTest, holdsAtMostTheGreatestNumberOfACurrency)
{
    apply(R"({"coin": 3000000000, "vip_exp": 3000000000})");
    // 3,000,000,000 does not fit an int; it stops at the maximum rather than wrapping to a
    // negative amount.
    EXPECT_EQ(user.coin, std::numeric_limits<int>::max());
    EXPECT_EQ(user.vip_Exp, std::numeric_limits<int>::max());
}

TEST_F(ModelUserTest, keepsTheLevelNoticeForTheEndOfABattle)
{
    const auto notices = countEvents(MainEvent::UPDATE_LVUP);
    model<ModelFight>().isFight = true;
    apply(R"({"exp": 3, "lv": 11})");
    // During a fight the rise is only remembered in isUp. The next delta after the fight sends the
    // notice, even an empty one.
    EXPECT_TRUE(user.isUp);
    EXPECT_EQ(*notices, 0);
    model<ModelFight>().isFight = false;
    apply("{}");
    EXPECT_EQ(*notices, 1);
}

TEST_F(ModelUserTest, keepsWhatADeltaDoesNotCarry)
{
    apply(R"({"lv": 20, "vip_lv": 9})");
    // A lone lv or vip_lv is ignored, and experience without a level keeps the old level. A null
    // amount counts as not sent.
    EXPECT_EQ(user.lv, 10) << "A level counts only with its experience.";
    apply(R"({"exp": 8, "vip_exp": 2, "gold": null})");
    EXPECT_EQ(user.lv, 10);
    EXPECT_EQ(user.vip_Lv, 3);
    EXPECT_EQ(user.gold, 100);
}

TEST_F(ModelUserTest, replacesWholeTablesWithoutANotice)
{
    const auto bagChanges = countEvents(MainEvent::UPDATE_BAG);
    // The last flag replaces tables instead of merging them, so I4200 is gone from the bag. The
    // old level and gold are still noted, but no rise is announced although the level goes from 10
    // to 15.
    apply(R"({"exp": 1, "lv": 15, "gold": 900, "bag": {"I4201": 1}, "avatars": []})", true, true);
    EXPECT_FALSE(user.isUp);
    EXPECT_EQ(user.lvOld, 10);
    EXPECT_EQ(user.glodOld, 100);
    EXPECT_EQ(user.getItemCountById("I4200"), 0);
    EXPECT_EQ(*bagChanges, 1);
    // Heroes are stored by id, so the empty list has to become a keyed table before one can be
    // added.
    apply(R"({"avatars": {"A001": {"lv": 1}}})"); // The empty table came as a list.
    EXPECT_TRUE(user.getAvatarById("A001"));
}

TEST_F(ModelUserTest, countsEachNewHero)
{
    model<ModelTask>();
    const auto dots = countEvents(MainEvent::UPDATE_TAG);
    apply(R"({"avatars": {"A001": {"lv": 1}, "A900": {"lv": 10, "exp": 21}, "A002": {"lv": 1}}})");
    // Two heroes are new and lift the count from 1 to 3, with one event for each. A900 is already
    // owned, so its update counts for nothing.
    EXPECT_EQ(user.task["avatar_num"][1].toInt(), 3);
    EXPECT_EQ(*dots, 2);
}

TEST_F(ModelUserTest, listsRewardsInTheOrderOfTheDelta)
{
    const Value delta
        = json(R"({"coin": 40, "lv": 12, "bag": {"I4200": 5, "I4201": 1}, "vip_lv": 5, "gold": 100,
        "avatar": {"A900": 1, "A001": 1}, "avatars": {}})");
    // Differences may be zero or negative and still get a row: coin 40 - 50 = -10, gold 100 - 100
    // = 0. The level has no row of its own.
    String list;
    for (const Value& entry : user.getRewards(delta).items())
        list += entry["id"].toText() + ":" + entry["count"].toText() + " ";
    const Value hero = game.cfg_Avatar["A900"];
    // A hero already owned is paid out in fragments, by the number its lowest star has in
    // star_fragment.
    const Value duplicate = game.cfg_SystemSimple["star_fragment"][hero["starMin"].toInt()][2];
    EXPECT_EQ(list,
        "coin:-10 I4200:3 I4201:1 vip_lv:2 gold:0 " + hero["starNeed"].toText() + ":" + duplicate.toText()
            + " A001:1 ");
    // With false the numbers are amounts, not new totals: 2 stays 2 although 2 are already held.
    EXPECT_EQ(writeJson(user.getRewards(json(R"({"I4200": 2})"), false)), R"([{"id":"I4200","count":2}])");
}

TEST_F(ModelUserTest, countsTheExperienceOfEveryLevelGained)
{
    setConstant("up_exp", R"({"11": 200, "12": 300})");
    const Value delta = json(R"({"exp": 40, "lv": 12})");
    // From level 10 with 5 points, level 11 takes the missing 195 and level 12 another 300; the 40
    // left over make 535.
    EXPECT_EQ(user.getRewards(delta)[0]["count"].toInt(), 200 - 5 + 300 + 40);
    // The fight model has to reach the same sum on its own. The user must still be at level 10
    // here, so the delta is not applied first.
    model<ModelFight>().updateExpAndLv(delta);
    EXPECT_EQ(model<ModelFight>().roleExp, 535);
}

TEST_F(ModelUserTest, ordersTheBagByKindQualityAndId)
{
    // I4201 has the count 0 and must not be listed. Within equipment EQ1103 comes before EQ1101.
    user.bag = json(R"({"I2001": 1, "EQ1103": 1, "I4200": 1, "I4201": 0, "EQ1101": 1})");
    String ids;
    for (const auto& item : user.getItems("bag"))
        ids += item->id + " ";
    EXPECT_EQ(ids, "I4200 EQ1103 EQ1101 I2001 ");
    EXPECT_EQ(user.getItemsByType(EquipConfig::EQUIP).size(), 2u);

    // A stored 0 gives no item, but an id missing from the bag gives one with the count 0, so
    // callers have to handle both.
    EXPECT_FALSE(user.getItem("I4201")) << "Held with the count 0.";
    ASSERT_TRUE(user.getItem("I4202")) << "Never held.";
    EXPECT_EQ(user.getItem("I4202")->count, 0);
}

TEST_F(ModelUserTest, takesTheNeedOfALevelFromTheTableOrTheFormula)
{
    setConstant("up_exp", R"({"2": 30, "50": 7000})");
    setConstant("exp_config", "[3, -10, 20.5, 60]");
    // The table is keyed by the level to reach: level 1 reads "2" and level 49 reads "50". Level
    // 50 finds no "51" and uses the formula with its own level: 3 * 50 * 50 - 10 * 50 + 20.5 =
    // 7020.5, cut to 7020.
    for (const auto& [level, need] : { std::pair(1, 30), std::pair(49, 7000), std::pair(50, 7020) }) {
        user.lv = level;
        EXPECT_EQ(user.getExpMax(), need) << level;
    }
}

// A reply may miss anything, and hold anything in the place of a table.
TEST_F(ModelUserTest, answersWithoutTablesAndAfterSpoiltReplies)
{
    model<ModelPVE>();
    // The three samples are an empty object, a bare number, and an object whose fields have the
    // wrong types.
    for (const char* spoilt :
        { "{}", "5", R"({"attrs": 3, "avatars": {"A900": 7, "A001": {}}, "bag": "x", "lv": "a"})" }) {
        game.cfg_SystemSimple = game.cfg_Avatar = game.cfg_Vip = game.cfg_Shop = game.cfg_Uname
            = json(spoilt);
        user.setUserData(json(spoilt));
        // Merging and replacing take different ways through the delta, so both have to cope with
        // it.
        for (const bool isAllSet : { false, true })
            user.setData(json(spoilt), true, isAllSet);
        // Calls without an expectation only have to return; their results are left open.
        user.getRewards(json(spoilt));
        user.getItems();
        user.getAvatarLock();
        user.getAvatarFirstComposeCost();
        user.getLeader();
        user.getCurrentTeamIds(ModelPVE::NORMAL);
        user.getPowerAll(ModelPVE::HELL);
        user.setSkillPointsMax(2);
        user.setShopRefreshCount(1);
        // The count can be written and read back even when attrs arrived as a number.
        EXPECT_EQ(user.getShopRefreshCount(), 1);
        EXPECT_EQ(user.getShopRefreshCost(), 0);
        EXPECT_EQ(user.getEnergy(), 0);
        EXPECT_EQ(user.getSkillPoints(), 0);
        EXPECT_EQ(user.getRandomName(), "");
        EXPECT_FALSE(user.getUnlock(1, true));
        EXPECT_FALSE(user.isCombatPass("B01", "C0001"));
        EXPECT_FALSE(user.getAvatarByExp("A900", 10));
    }
}
