/*
 * Stocks the shops, sells from them, takes paid refreshes, buys items back for gold and brings the
 * merchants. A shop's shelf lies in the notes under "shop " and its type: shelfOf makes it when
 * first needed, show renews it once a renewal hour has passed, and buy marks its slots as sold.
 * The attribute "shop" holds the count of refreshes "n" and the merchant's arrival "st" for each
 * type. Other features reach the merchants through the two functions at the end; crediting a
 * payment calls keepMerchants.
 */
#include "platform/app/Clock.h"
#include "standin/Feature.h"
#include "standin/Merchants.h"

#include <cmath>

// Shops, merchants and the sale of items.

namespace {

constexpr int kSoldOut = 20261;
// Both lists of offers must have at least this many entries, because restock uses an offer only
// once per stock.
constexpr int kSlots = 8, kEquipmentLine = 4; // EQ11 of EQ1100.
constexpr double kMinuteMs = 60'000;

struct Offer {
    const char* item;
    int count;
    const char* currency;
    int price;
};

constexpr Offer kGeneral[] {
    { "I4001", 5, "gold", 500 },
    { "I4002", 2, "gold", 1200 },
    { "I0001", 3, "gold", 300 },
    { "I0004", 3, "gold", 600 },
    { "I4200", 5, "coin", 10 },
    { "I2001", 5, "coin", 50 },
    { "I4301", 1, "coin", 30 },
    { "I4201", 1, "coin", 100 },
    { "I0007", 3, "gold", 900 },
    { "I0012", 2, "gold", 1000 },
    { "I4401", 5, "gold", 1500 },
    { "I2004", 5, "coin", 50 },
    { "I4003", 2, "coin", 40 },
};

// The merchants ask for coins, the other shops for the currency in which they take a refresh.
constexpr Offer kRare[] {
    { "I2003", 5, "coin", 100 },
    { "I2006", 5, "coin", 100 },
    { "I4003", 3, "coin", 60 },
    { "I0016", 3, "coin", 40 },
    { "I2008", 3, "coin", 150 },
    { "I4402", 5, "coin", 50 },
    { "I4201", 2, "coin", 180 },
    { "I0022", 3, "coin", 70 },
    { "I2013", 3, "coin", 150 },
    { "I4004", 1, "coin", 90 },
    { "I4609", 10, "coin", 50 },
    { "I2010", 5, "coin", 100 },
    { "I4610", 10, "coin", 80 },
};

struct Merchant {
    std::string_view shop;
    int battles; // From one visit to the next.
};
constexpr Merchant kMerchants[] { { "shop_dog", 6 }, { "shop_businessmen", 9 } };

Value stateOf(const Player& player, std::string_view type) { return player.attrs()["shop"][type]; }

// The arena always has fragments of the player's leader.
constexpr std::string_view kLeadersShop = "shop_pvp";
constexpr int kLeadersFragments = 5, kLeadersPrice = 100;

Refusal noShop() { return { kOwnText, "这家铺子没有开门。" }; }

// The first stock is the head of the list; later ones are drawn by chance.
enum class Choice { First, ByChance };

void restock(Player& player, const String& type, Choice choice)
{
    const bool isGeneral = type == "shop_normal";
    // A copy, since offers are erased from it as they are taken.
    std::vector<Offer> offers;
    if (isGeneral)
        offers.assign(std::begin(kGeneral), std::end(kGeneral));
    else
        offers.assign(std::begin(kRare), std::end(kRare));
    const Value row = player.tables()["shop"][type], items = Value::list();
    // The fragments fill the first slot and count towards the eight, so seven offers follow.
    if (type == kLeadersShop) {
        const Value fragment = player.tables()["avatar"][player.record()["leader"]]["starNeed"];
        items.push(Value::list({ Value::record({ { fragment.textView(), kLeadersFragments } }),
            Value::record({ { row["refresh_price"][0].textView(), kLeadersPrice } }), 1 }));
    }
    while (items.size() < kSlots) {
        const auto offer
            = offers.begin() + (choice == Choice::First ? 0 : player.chance(static_cast<int>(offers.size())));
        const String currency = isGeneral ? offer->currency : row["refresh_price"][0].toText();
        // A row with a duration belongs to a merchant, who asks 6 to 10 tenths: at 7, a price of
        // 150 becomes 105. The listed prices are multiples of ten, so the division loses nothing.
        const int tenths = row["duration"] ? 6 + player.chance(5) : 10; // Merchants give a discount.
        items.push(Value::list({ Value::record({ { offer->item, offer->count } }),
            Value::record({ { currency, offer->price * tenths / 10 } }), tenths / 10.0 }));
        // Comes last because it invalidates the iterator. With First, it also brings the next
        // offer to the head.
        offers.erase(offer);
    }
    // The new shelf has an empty "bought" list, so all its slots are for sale again.
    player.notes.set("shop " + type,
        Value::record({ { "items", items }, { "bought", Value::list() }, { "t", Clock::now() } }));
}

// The last of the hours at which the shop renews its stock.
double lastRenewal(const Player& player, const String& type)
{
    const CalendarTime now = Clock::calendar(Clock::now());
    int hours = 24;
    // Finds the smallest number of hours since a renewal, across midnight if need be. At 9:20,
    // hours of 12 and 18 lie 21 and 15 back, so the last renewal was at 18:00 yesterday. Without
    // any hours the result stays at 24.
    for (const Value& hour : player.tables()["shop"][type]["refresh_time"].items())
        hours = std::min(hours, (now.hour - hour.toInt() + 24) % 24);
    // Cuts the time to whole seconds, then takes off hours, minutes and seconds to land on the
    // full hour.
    return std::floor(Clock::now() / 1000) * 1000 - (hours * 60 + now.minute) * kMinuteMs - now.second * 1000;
}

Value shelfOf(Player& player, const String& type)
{
    if (!stateOf(player, type))
        throw noShop();
    if (!player.notes["shop " + type].isRecord())
        restock(player, type, Choice::First);
    return player.notes["shop " + type];
}

Value show(Player& player, const Value& params)
{
    const String type = params["type"].toText();
    if (shelfOf(player, type)["t"].toNumber(0) < lastRenewal(player, type))
        restock(player, type, Choice::ByChance);
    // Fetched again, because restock puts a new record into the notes.
    const Value shelf = shelfOf(player, type);
    return Value::record({ { "items", shelf["items"] },
        { "info", Value::record({ { "b", shelf["bought"] }, { "n", stateOf(player, type)["n"] } }) } });
}

Value refresh(Player& player, const Value& params)
{
    const String type = params["type"].toText();
    const Value state = stateOf(player, type), price = player.tables()["shop"][type]["refresh_price"];
    if (!state)
        throw noShop();
    const int done = state["n"].toInt();
    // The cost rises with the refreshes already made, and the last entry holds from there on: with
    // costs of 50 and 100, the third refresh also takes 100. newDay starts the count again.
    player.pay(price[0].toText(), price[1][std::min(done, price[1].size() - 1)].toInt());
    state.set("n", done + 1);
    restock(player, type, Choice::ByChance);
    // The stock just drawn carries the present time, so show does not renew it a second time.
    const Value data = show(player, params);
    data.set("syn_data", player.syn());
    return data;
}

Value buy(Player& player, const Value& params)
{
    const Value shelf = shelfOf(player, params["type"].toText()), gone = shelf["bought"];
    const int index = params["index"].toInt();
    const Value item = shelf["items"][index];
    // Sold items stay on the shelf, because "bought" refers to them by index and removing one
    // would shift the rest.
    if (item.isNone() || gone.holds(index))
        throw Refusal { kSoldOut };
    player.pay(item[1]);
    player.gain(item[0]);
    // This is the shelf's own list, so the push alone records the sale.
    gone.push(index);
    return Value::record({ { "syn_data", player.syn() }, { "info", Value::record({ { "b", gone } }) } });
}

int salePrice(const Value& tables, const String& id)
{
    // The first table that knows the id sets the price; equipment is looked up only after all
    // three have failed.
    for (const char* table : { "consumables", "equip_material", "avatar_fragment" })
        if (const Value row = tables[table][id])
            return row["gold"].toInt();
    // Equipment is stored by line and then by number: EQ1102 is entry 2 of line EQ11. An id that
    // no table knows sells for 0.
    const Value line = tables["equip"][id.substr(0, kEquipmentLine)];
    return line ? line[std::atoi(id.c_str() + kEquipmentLine)]["gold"].toInt() : 0;
}

Value sell(Player& player, const Value& params)
{
    for (const auto& [key, value] : params["items"].entries()) {
        // A negative count is taken as 0, so a sale can't run backwards.
        const int count = std::max(value.toInt(), 0);
        player.pay(key.toText(), count);
        player.gain("gold", count * salePrice(player.tables(), key.toText()));
    }
    return Value::record({ { "syn_data", player.syn() } });
}

void begin(Player& player)
{
    player.attrs().set("shop", Value::record());
    for (const String& type : player.tables()["shop"].keys())
        player.attrs()["shop"].set(type, Value::record({ { "n", 0 }, { "st", nullptr } }));
    player.gain(Value::record({ { "I0001", 3 }, { "I4001", 5 }, { "I4101", 1 }, { "I4200", 10 } }));
}

void newDay(Player& player)
{
    for (const String& type : player.attrs()["shop"].keys())
        stateOf(player, type).set("n", 0);
}

bool staysForGood(const Player& player, std::string_view type)
{
    return player.record()["vip_lv"].toInt() >= player.tables()["shop"][type]["vip_no_duration"].toInt();
}

// Who stays for good renews his stock like the other shops.
bool mayArrive(const Player& player, std::string_view type)
{
    const Value row = player.tables()["shop"][type];
    // A merchant who has never come has an empty "st", which counts as 0 and so as long ago. One
    // who came must have used up his duration, so he is not called again during a visit.
    const double sinceMs = Clock::now() - stateOf(player, type)["st"].toNumber(0);
    return !staysForGood(player, type) && player.lv() >= row["unlock_lv"][0].toInt()
        && sinceMs >= row["duration"].toInt() * kMinuteMs;
}

const Feature kShop { {
                          { "user.item_sell", sell },
                          { "user.shop_buy", buy },
                          { "user.shop_info", show },
                          { "user.shop_refresh", refresh },
                      },
    { .begin = begin, .newDay = newDay } };

}

void keepMerchants(Player& player)
{
    for (const Merchant& merchant : kMerchants)
        if (staysForGood(player, merchant.shop))
            stateOf(player, merchant.shop).set("st", Value());
}

void callMerchants(Player& player, const Value& reply)
{
    const int battles = player.notes["merchant battles"].toInt() + 1;
    player.notes.set("merchant battles", battles);
    for (const Merchant& merchant : kMerchants) {
        // One count serves both merchants: battles 6, 12 and 18 are the first one's turns, 9 and
        // 18 the other's. Whoever can't come at his turn waits for the next.
        if (battles % merchant.battles != 0 || !mayArrive(player, merchant.shop))
            continue;
        stateOf(player, merchant.shop).set("st", Value::date(Clock::now()));
        restock(player, String(merchant.shop), Choice::ByChance);
        // The reply is changed in place, and gets the shops only when somebody arrives.
        reply.set("shop", player.attrs()["shop"]);
    }
}
