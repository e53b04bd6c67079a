/*
 * Tests shop rules on the models, with no panel open. ModelShop turns the stock it is given into a
 * list with a sale for each slot, and ModelRandomShop follows a merchant's time and reports the
 * departure through UPDATE_BUILD.
 */
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "game/view/panel/shop/ModelShop.h"
#include "platform/value/Json.h"
#include "tests/game/GameTest.h"

namespace {

class ShopRules : public GameTest { };

TEST_F(ShopRules, aSaleHoldsForTheSlotsBehindIt)
{
    ModelShop& shop = model<ModelShop>();
    shop.setStock(readJson(R"({"info": {"b": [0, 1, 2]}, "items": [[{"I4001": 5}, {"gold": 9}],
        [{"I4001": 1}, {"gold": 9}, 0.8], [{"I4001": 1}, {"gold": 9}, 0], "spoiled", [{}, 7, 0.5]]})")
                      .value());
    // A slot without a sale before it gets 1. The 0.8 of the second slot holds for the third,
    // whose sale is 0, and for the unreadable fourth, until the fifth brings its own 0.5.
    std::vector<double> sales;
    for (const Value& goods : shop.list.items())
        sales.push_back(goods["sale"].toNumber());
    EXPECT_THAT(sales, testing::ElementsAre(1, 0.8, 0.8, 0.8, 0.5));
    EXPECT_FALSE(shop.isSoldOut());
    // Three of the five slots were bought before; it takes all five, in whatever order they are
    // listed.
    shop.setBought(Value::list({ 4, 3, 2, 1, 0 }));
    EXPECT_TRUE(shop.isSoldOut());
}

TEST_F(ShopRules, aMerchantLeavesTheCityWithNoShopOpen)
{
    user.lv = 30;
    // The merchant came 3 s less than an hour ago, so he is still there after 2.5 s and gone by
    // 7.5 s.
    user.attrs.set("shop",
        Value::record({ { "shop_dog", Value::record({ { "st", Value::date(kNow - 3'597'000) } }) } }));
    ModelRandomShop& merchants = model<ModelRandomShop>();
    std::vector<int> gone;
    DispatchManager::instance().registerListener(MainEvent::UPDATE_BUILD,
        { &merchants, [&gone](const Value& data) { gone.push_back(data["id"].toInt()); } });
    merchants.updateRandomShopState();
    app.run(2.5);
    EXPECT_THAT(gone, testing::IsEmpty());
    app.run(5);
    EXPECT_THAT(gone, testing::ElementsAre(ModelRandomShop::kDog));
}

}
