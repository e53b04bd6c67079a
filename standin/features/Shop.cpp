#include "standin/Feature.h"

// Shops and the sale of items.
namespace {

constexpr int kSoldOut = 20261;

Value goods(const char* item, int count, const char* currency, int price)
{
    return Value::list({ Value::record({ { item, count } }), Value::record({ { currency, price } }) });
}

Value stock(const String& type)
{
    const Value items = Value::list({
        goods("I4001", 5, "gold", 500),
        goods("I4002", 2, "gold", 1200),
        goods("I0001", 3, "gold", 300),
        goods("I0004", 3, "gold", 600),
        goods("I4200", 5, "coin", 10),
        goods("I2001", 5, "coin", 50),
        goods("I4301", 1, "coin", 30),
        goods("I4201", 1, "coin", 100),
    });
    constexpr std::pair<std::string_view, const char*> kOwnCurrencies[] { { "shop_pvp", "mark" },
        { "shop_hell", "hell_token" }, { "shop_soul", "soul" }, { "shop_horcrux", "horcrux_money" } };
    for (const auto& [shop, currency] : kOwnCurrencies)
        if (type == shop)
            for (const Value& item : items.items())
                item.set(1, Value::record({ { currency, 40 } }));
    return items;
}

// The slots bought already.
Value bought(Player& player, const String& type)
{
    if (!player.notes.has("shop " + type))
        player.notes.set("shop " + type, Value::list());
    return player.notes["shop " + type];
}

Value show(Player& player, const Value& params)
{
    const String type = params["type"].toText();
    return Value::record({ { "items", stock(type) },
        { "info", Value::record({ { "b", bought(player, type) }, { "n", 0 } }) } });
}

Value buy(Player& player, const Value& params)
{
    const String type = params["type"].toText();
    const Value item = stock(type)[params["index"].toInt()];
    const Value gone = bought(player, type);
    if (item.isNone() || gone.holds(params["index"]))
        throw Refusal { kSoldOut };
    player.pay(item[1]);
    player.gain(item[0]);
    gone.push(params["index"]);
    return Value::record({ { "syn_data", player.syn() }, { "info", Value::record({ { "b", gone } }) } });
}

int salePrice(const Value& tables, const String& id)
{
    for (const char* table : { "consumables", "equip_material", "avatar_fragment" })
        if (const Value row = tables[table][id])
            return row["gold"].toInt();
    return 0;
}

Value sell(Player& player, const Value& params)
{
    for (const auto& [key, value] : params["items"].entries()) {
        const int count = std::max(value.toInt(), 0);
        player.pay(key.toText(), count);
        player.gain("gold", count * salePrice(player.tables(), key.toText()));
    }
    return Value::record({ { "syn_data", player.syn() } });
}

const Feature kShop { {
                          { "user.shop_info", show },
                          { "user.shop_buy", buy },
                          { "user.item_sell", sell },
                      },
    [](Player& player) {
        player.attrs().set("shop", Value::record({ { "shop_normal", Value::record({ { "n", 0 } }) } }));
        player.gain(Value::record({ { "I0001", 3 }, { "I4001", 5 }, { "I4101", 1 }, { "I4200", 10 } }));
    } };

}
