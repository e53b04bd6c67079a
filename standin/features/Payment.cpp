#include "standin/Feature.h"

// Purchases with money that nobody pays here.
namespace {

constexpr int kCoinsPerYuan = 10, kNoProduct = 10000;

Value order(Player& player, const Value& params)
{
    if (!player.tables()["pay_config"].has(params["pid"]))
        throw Refusal { kNoProduct, "没有这件商品。" };
    player.notes.set("order", params["pid"]);
    return {};
}

Value orderOnPage(Player& player, const Value& params)
{
    order(player, params);
    return player.serverAddress + "/pay/?pid=" + params["pid"].toText();
}

// Credits what was ordered. The first purchase of a product counts twice.
Value credit(Player& player, const Value&)
{
    const Value pid = player.notes["order"];
    player.notes.erase("order");
    if (pid.isNone())
        return Value::record({ { "syn_data", player.syn() } });
    const Value product = player.tables()["pay_config"][pid];
    const Value used = player.attrs()["pay_first_type"];
    const int yuan = product[0].toInt();
    const int coins = yuan * kCoinsPerYuan * (product[3] == 1 && !used.holds(pid) ? 2 : 1);
    if (!used.holds(pid))
        used.push(pid);
    player.gain("coin", coins);
    player.gain("vip_exp", yuan);
    const Value tag = player.tables()["zone_config"][player.record()["zone"]][3];
    player.attrs().set("pay_first", tag);
    return Value::record({ { "syn_data", player.syn() }, { "pay_first", tag }, { "pay_first_type", used },
        { "gifts",
            Value::list({ Value::record({ { "rewards_dict", Value::record({ { "coin", coins } }) } }) }) } });
}

Value creditReceipt(Player& player, const Value& params)
{
    order(player, params);
    return credit(player, params);
}

const Feature kPayment { {
                             { "user.local_pay_test", order },
                             { "user.zfb_pay", orderOnPage },
                             { "user.get_coin", credit },
                             { "user.appstore_pay", creditReceipt },
                         },
    [](Player& player) { player.attrs().set("pay_first_type", Value::list()); } };

}
