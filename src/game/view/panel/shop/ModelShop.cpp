/*
 * Turns a stock reply into the list of goods on show, with each slot's price, sale factor and
 * bought flag, and works out when the stock renews. Each stock reply builds a new list, while a
 * purchase only rewrites the flags on it.
 */
#include "game/view/panel/shop/ModelShop.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

// Of a map with one entry.
void take(const Value& goods, const Value& map, const char* key, const char* amount)
{
    const String id = map.isRecord() && !map.isEmpty() ? map.keys().front() : String();
    goods.set(key, id);
    goods.set(amount, map[id].toInt());
}

}

void ModelShop::setStock(const Value& data)
{
    list = Value::list();
    double sale = 1; // A slot without a factor has that of the one before.
    for (const Value& slot : data["items"].items()) {
        // Slots with the factors 0.8, none and 1 get 0.8, 0.8 and 1.
        if (slot[2])
            sale = slot[2].toNumber(1);
        const Value goods = Value::record({ { "sale", sale }, { "index", list.size() } });
        take(goods, slot[0], "id", "count");
        take(goods, slot[1], "type", "cost");
        list.push(goods);
    }
    setBought(data["info"]["b"]);

    constexpr double kMinuteMs = 60'000;
    // The wait is counted from the full minute: at 125,000 ms with 300 seconds to go, renewsAt is
    // 120,000 + 300,000 = 420,000.
    const double minute = std::floor(gameModel().serverTime / kMinuteMs) * kMinuteMs;
    renewsAt = minute + userModel().getShopRefreshTimeNext(type) * 1000;
}

void ModelShop::setBought(const Value& slots)
{
    for (const Value& goods : list.items())
        goods.set("geted", slots.holds(goods["index"]) ? 1 : 0);
}

bool ModelShop::isSoldOut() const
{
    for (const Value& goods : list.items())
        if (!goods["geted"])
            return false;
    return true;
}
