/*
 * Takes purchases by three routes and turns them into coins, days of a card and gifts. Each route
 * checks the product and puts its id on the "paid" list; nothing is given until credit empties
 * that list through deliver. A page order needs two steps, orderOnPage to number it and payOnPage
 * to settle it, while a store receipt is queued and credited in one call. The attributes
 * "pay_first" and "pay_first_type" decide about first-purchase bonuses, and deliver both reads and
 * renews them.
 */
#include "platform/app/Clock.h"
#include "platform/value/Encoding.h"
#include "standin/Feature.h"
#include "standin/Merchants.h"

// Purchases with money that nobody pays here. Notes: "order" is the last order {number, pid} of the payment
// page, "paid" the products that wait for their credit, "receipts" the store's transactions that had it.
namespace {

constexpr int kCoinsPerYuan = 10;
constexpr int kPrice = 0, kBonus = 1, kFirstBonus = 3, kName = 7; // Of a row of the pay table.
constexpr int kCardProduct = 0, kCardDays = 2; // Of the constant "mon_card".
constexpr double kDayMs = 24 * 60 * 60 * 1000;

Value productOf(const Player& player, const Value& pid)
{
    const Value product = player.tables()["pay_config"][pid];
    if (!product)
        throw Refusal { kOwnText, "没有这件商品。" };
    return product;
}

// Callers push into the returned value without storing it back, so they rely on it being the very
// list held in the record.
Value listIn(const Value& record, const char* key)
{
    if (!record[key].isList())
        record.set(key, Value::list());
    return record[key];
}

Value payAtOnce(Player& player, const Value& params)
{
    productOf(player, params["pid"]);
    listIn(player.notes, "paid").push(params["pid"]);
    return {};
}

Value orderOnPage(Player& player, const Value& params)
{
    const Value product = productOf(player, params["pid"]);
    // A new order replaces the last one: once order 6 exists, a page still open for 5 matches
    // nothing and pays nothing.
    const int number = player.notes["order"]["number"].toInt() + 1;
    player.notes.set("order", Value::record({ { "number", number }, { "pid", params["pid"] } }));
    return player.serverAddress + "/pay/?order=" + std::to_string(number)
        + "&yuan=" + product[kPrice].toText() + "&name=" + encodeComponent(product[kName].toText());
}

// An order is paid once, however often the page asks.
Value payOnPage(Player& player, const Value& query)
{
    if (const Value order = player.notes["order"]; order["pid"] && order["number"] == query["order"]) {
        payAtOnce(player, order);
        // Losing the pid marks the order as paid. The number stays, because orderOnPage counts on
        // from it.
        order.erase("pid");
    }
    return "/pay/?return_game=1";
}

// Gives the gifts that the product brings.
std::vector<Value> deliver(Player& player, const Value& pid)
{
    const Value product = productOf(player, pid), attrs = player.attrs();
    const Value period = player.tables()["zone_config"][player.record()["zone"]][3];
    // Kept before the new period is written, since the reset and the extra gift both compare with
    // the old one.
    const Value paidUnder = attrs["pay_first"];
    if (paidUnder != period)
        attrs.set("pay_first_type", Value::list());
    attrs.set("pay_first", period);

    // Fetched after the reset; a list taken earlier would be the discarded one, and a pid pushed
    // to it would be lost.
    const Value used = listIn(attrs, "pay_first_type");
    const bool isFirst = product[kFirstBonus].toInt() > 0 && !used.holds(pid);
    if (isFirst)
        used.push(pid);
    if (const Value card = player.constant("mon_card"); pid == card[kCardProduct]) {
        // With ten days left, a card of 30 days ends 40 days from now; one that has run out counts
        // from now.
        const double from = std::max(attrs["mon_card"].toNumber(0), Clock::now());
        attrs.set("mon_card", Value::date(from + card[kCardDays].toInt() * kDayMs));
    }
    const int yuan = product[kPrice].toInt();
    player.gain("vip_exp", yuan);
    player.recharged += yuan;

    // The first bonus replaces the usual one: 6 yuan with bonuses of 5 and 60 give 65 coins, or
    // 120 the first time.
    const int coins = yuan * kCoinsPerYuan + product[isFirst ? kFirstBonus : kBonus].toInt();
    std::vector gifts { Value::record({ { "coin", coins } }) };
    if (paidUnder != period)
        gifts.push_back(player.constant("pay_first_gift")[paidUnder.isNone() ? 0 : 1]);
    for (const Value& gift : gifts)
        player.gain(gift);
    return gifts;
}

Value credit(Player& player, const Value&)
{
    const Value gifts = Value::list(), paid = player.notes["paid"];
    player.notes.erase("paid");
    for (const Value& pid : paid.items())
        for (const Value& gift : deliver(player, pid))
            gifts.push(Value::record({ { "rewards_dict", gift } }));
    // Comes after the deliveries because it looks at the VIP level, and they add vip_exp.
    keepMerchants(player);
    const Value data = Value::record({ { "syn_data", player.syn() }, { "gifts", gifts } });
    for (const char* key : { "shop", "pay_first", "pay_first_type", "mon_card", "spend_gift", "amass_buy" })
        if (!player.attrs()[key].isNone())
            data.set(key, player.attrs()[key]);
    return data;
}

Value creditReceipt(Player& player, const Value& params)
{
    // A known receipt adds nothing, but credit still runs and answers. The identifier is noted
    // only once payAtOnce has accepted the pid.
    if (const Value receipts = listIn(player.notes, "receipts"); !receipts.holds(params["identifier"])) {
        payAtOnce(player, params);
        receipts.push(params["identifier"]);
    }
    return credit(player, params);
}

const Feature kPayment { {
                             { "user.local_pay_test", payAtOnce },
                             { "user.zfb_pay", orderOnPage },
                             { "page.pay", payOnPage },
                             { "user.get_coin", credit },
                             { "user.appstore_pay", creditReceipt },
                         },
    [](Player& player) { player.attrs().set("pay_first_type", Value::list()); } };

}
