/*
 * Feeds dragon slots and checks the preview, the fee, the unlock rules and the menu mark. The
 * fixture writes small tables for experience and unlocking, and the tests then set the player's
 * level, attributes or bag before they ask the model. Previews start from a selected slot and
 * change only through adding and removing food.
 */
#include "game/view/panel/dragon/ModelDragon.h"

#include "game/event/MainEvent.h"
#include "game/manager/BusListeners.h"
#include "tests/game/data/PlayerTest.h"

namespace {

class Dragons : public PlayerTest {
protected:
    Dragons()
    {
        setConstant("dragon", R"({"exp_config": [10, 20, 30], "up_exp": {"2": 100, "3": 150, "4": 200},
            "attr_up": {"1": 1, "2": 1.5}, "attr_unlock": [0, 0, 3, 6], "exp_gold": [2, 3], "dragon_unlock": 1})");
        game.cfg_Dragon = json(R"({"D01": {"unlock": "B10#1"}, "D03": {"unlock": "B03#5", "res": "D02"}})");
    }
    void select(int lv, double exp)
    {
        // The slot has to be in place before beginPreview, which starts the preview from it. The
        // fee is 2 for each point of experience taken.
        dragons.SkillInfoObject = Value::record({ { "lv", lv }, { "exp", exp }, { "exp_gold", 2 } });
        dragons.beginPreview();
    }
    // Levels gained, the bar, and the fee.
    String preview() const
    {
        return Value::list({ dragons.addLv, dragons.addAllExp, dragons.allExp, dragons.getPayMoney() })
            .toText();
    }

    // This is fetched before the constructor body writes the tables, so the tests count on the
    // model reading them when asked.
    ModelDragon& dragons = model<ModelDragon>();
};

TEST_F(Dragons, previewFoodAndTakeItBack)
{
    // From level 1 with 90 of 100, 300 food uses 10 and then 150, which leaves 140 of 200 two
    // levels up. At the player's limit the bar stops full and only what fits is paid: 160 + 50
    // takes 40 and costs 80. The surplus is remembered, so taking back 20 of 520 leaves the bar
    // full. _rate holds the level change of the last step alone.
    const struct {
        int player, lv;
        double exp;
        std::vector<int> steps; // Negative: taken back.
        const char* preview;
        int rate;
        bool takesMore;
    } cases[] {
        { 35, 3, 160, { 50 }, "0,200,200,80", 0, false },
        { 35, 3, 160, { 50, -50 }, "0,160,200,0", 0, true },
        { 35, 3, 100, { 20, 500, -20 }, "0,200,200,200", 0, false },
        { 50, 1, 90, { 300 }, "2,140,200,600", 2, true },
        { 50, 1, 90, { 300, -300 }, "0,90,100,0", -2, true },
        { 50, 1, 90.5, { 20, 300, -20, -300 }, "0,90.5,100,0", -2, true },
        { 50, 1, 100, { 20 }, "1,20,150,40", 1, true },
        { 50, 1, 100, { 20, -20 }, "0,100,100,0", -1, true },
        { 50, 3, 0, { 200 }, "1,0,270,400", 1, true },
        { 20, 1, 0, { 500 }, "1,150,150,500", 1, false },
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.preview);
        user.lv = each.player;
        select(each.lv, each.exp);
        for (const int exp : each.steps)
            exp > 0 ? dragons.addFood(exp) : dragons.removeFood(-exp);
        EXPECT_EQ(preview(), each.preview);
        EXPECT_EQ(dragons._rate, each.rate);
        EXPECT_EQ(dragons.canTakeFood(), each.takesMore);
    }
}

TEST_F(Dragons, surviveAbsurdSlots)
{
    // Levels and food at the ends of the int range, with a huge bar, must not wrap the fee into a
    // negative number.
    user.lv = INT32_MAX;
    for (const int lv : { INT32_MIN, 1, INT32_MAX }) {
        select(lv, 1e300);
        dragons.addFood(INT32_MAX);
        dragons.addFood(INT32_MAX);
        EXPECT_GE(dragons.getPayMoney(), 0);
    }
}

TEST_F(Dragons, offerSlotsByVipLevel)
{
    user.attrs.set("dragon", json(R"({"D03": [{"lv": 1}, {}], "D09": []})"));
    // Slots count the attr_unlock entries up to the VIP level: level 4 reaches 0, 0 and 3. With
    // is_vip off there is one slot whatever the level.
    for (const auto& [isVip, level, slots] : { std::tuple(1, 4, 3), { 1, 2, 2 }, { 1, 9, 4 }, { 0, 9, 1 } }) {
        game.cfg_Client.set("is_vip", isVip);
        user.vip_Lv = level;
        EXPECT_EQ(dragons.getUserDrogon().usableSlots, slots) << level;
    }
    EXPECT_EQ(dragons.getUserDrogon().owned, 1);
    EXPECT_EQ(dragons.getUserDrogon().onShow, 1);
    EXPECT_EQ(dragons.getDragonDataById("D03").size(), 2);
    EXPECT_EQ(dragons.getDragonDataById("D03")[1]["ui_name"], "ui_bg_D020001");
    EXPECT_TRUE(dragons.getDragonDataById("D01").isEmpty());
}

TEST_F(Dragons, openOnceTheEarliestUnlockStageIsPassed)
{
    // B03#5 counts although D01 with B10#1 comes first in the table. The chapter decides before
    // the stage, so B04 at stage 0 is open and B02 at stage 9 is not.
    for (const auto& [chapter, stage, isOpen] :
        { std::tuple("B03", 5, false), { "B03", 6, true }, { "B04", 0, true }, { "B02", 9, false } }) {
        user.attrs.set("combat", Value::list({ chapter, stage }));
        EXPECT_EQ(dragons.dragonIsOpen(), isOpen) << chapter << stage;
    }
}

TEST_F(Dragons, foldPrimaryStatsThatGainTheSame)
{
    const Value slot = json(R"({"lv": 2, "is_unlock": 1, "attr": {"p3": 20, "p2": 10, "p1": 10}})");
    const Value lines = dragons.getDesc(slot)["normal"];
    ASSERT_EQ(lines.size(), 2);
    EXPECT_EQ(lines[0]["s"], "p1,p2");
    EXPECT_EQ(lines[0]["num"], 15);
    EXPECT_EQ(lines[1]["num"], 30);
    slot.set("is_unlock", 0);
    EXPECT_TRUE(dragons.getDesc(slot).isEmpty());
}

TEST_F(Dragons, markTheMenuOnlyForFoodAndAHungrySlot)
{
    bool hasDot = false;
    BusListeners listeners;
    listeners.add(MainEvent::UPDATE_TAG, [&](const Value& data) { hasDot = data["tag"].toBool(); });
    user.lv = 15;
    // The first case sets hasDot to true, so the later ones pass only if checkTag also sends a
    // false. At player level 15 a slot of level 1 with a full bar and a slot of level 2 are both
    // at their limit.
    for (const auto& [food, lv, exp, expected] :
        { std::tuple(1, 1, 99, true), { 0, 1, 99, false }, { 1, 1, 100, false }, { 1, 2, 0, false } }) {
        user.bag.set("I4401", food);
        const Value slot = Value::record({ { "lv", lv }, { "exp", exp }, { "is_unlock", 1 } });
        user.attrs.set("dragon", Value::record({ { "D01", Value::list({ slot }) } }));
        dragons.checkTag();
        EXPECT_EQ(hasDot, expected) << food << " " << lv << " " << exp;
    }
}

}
