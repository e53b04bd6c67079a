/*
 * Answers requests for the count of new mails, the tutorial's steps, gold from the thief and
 * energy for coins. The thief and the energy purchases each have a daily count in the player's
 * attributes. Their handlers compare it with a limit from the constants before giving anything and
 * raise it afterwards. begin creates these entries and newDay sets the counts back to 0.
 */
#include "platform/app/Clock.h"
#include "standin/Feature.h"
#include "standin/Mailbox.h"

// Red points, the tutorial's progress, the thief and more energy.
namespace {

constexpr int kThiefGold = 500, kNoMoreToday = 20278, kFull = 20284;
// Of "energy_config"
constexpr int kMost = 3, kPurchases = 4, kMostExtra = 6, kBought = 7;
constexpr std::pair<const char*, const char*> kVisitors[]
    = { { "A003", "南巷听雨" }, { "A910", "提灯小满" }, { "A007", "一碗馄饨" } };

Value redPoints(Player& player, const Value&)
{
    return Value::record({ { "msg_new_num", newMails(player) } }); // The mines add their reports.
}

Value saveGuide(Player& player, const Value& params)
{
    // A code of -1 removes the step's entry; other codes are stored under the step's id.
    if (params["code"] == -1)
        player.attrs()["guide"].erase(params["gid"]);
    else
        player.attrs()["guide"].set(params["gid"], params["code"]);
    return {};
}

Value catchThief(Player& player, const Value&)
{
    const Value thief = player.attrs()["thief"];
    // At the limit the answer carries the thief alone, with no gold and no new time.
    if (thief["num"].toInt() >= player.constant("thief")["num"].toInt())
        return Value::record({ { "thief", thief } }); // The day has no more: his box is empty.
    player.gain("gold", kThiefGold);
    thief.set("num", thief["num"].toInt() + 1);
    // The next time lies ten minutes ahead, as 600'000 is in milliseconds.
    thief.set("t", Value::date(Clock::now() + 600'000));
    return Value::record({ { "syn_data", player.syn() }, { "thief", thief } });
}

Value buyEnergy(Player& player, const Value&)
{
    const int bought = player.attrs()["energy_buy"].toInt();
    const Value config = player.constant("energy_config"), prices = player.constant("energy_price");
    const int more = player.vip()["energy_buy"].toInt();
    // The vip row raises the daily limit: 2 from the config and 3 more allow five purchases, and
    // the sixth is refused.
    if (bought >= config[kPurchases].toInt() + more)
        throw Refusal { kNoMoreToday };
    // The client shows none beyond these.
    if (player.attrs()["energy_extra"].toInt() + config[kBought].toInt() > config[kMostExtra].toInt()
        || player.energy() + config[kBought].toInt() > config[kMost].toInt())
        throw Refusal { kFull };
    // The price rises with the purchases already made today and stays at the last entry: with
    // three prices and bought at 5, index 2 is used. Both limits are checked first, so a full
    // player pays nothing.
    player.pay("coin", prices[std::min(bought, prices.size() - 1)].toInt());
    player.gain("energy", config[kBought].toInt());
    player.attrs().set("energy_buy", bought + 1);
    return Value::record({ { "syn_data", player.syn() }, { "energy_buy", bought + 1 } });
}

void begin(Player& player)
{
    // A new player starts with step "A" at 0; the feature's grow hook erases that entry.
    player.attrs().set("guide", Value::record({ { "A", 0 } }));
    player.attrs().set("energy_buy", 0);
    player.attrs().set("thief", Value::record({ { "num", 0 }, { "t", Value::date(Clock::now()) } }));
    const Value visitors = Value::list();
    for (const auto& [portrait, name] : kVisitors)
        visitors.push(Value::record({ { "portrait", portrait }, { "name", name }, { "vip_lv", 0 } }));
    player.record().set("visitors", visitors);
}

void newDay(Player& player)
{
    // The price list starts over along with the limit, since both go by this count.
    player.attrs().set("energy_buy", 0);
    // The thief's "t" is left as it is; the new day resets his count alone.
    player.attrs()["thief"].set("num", 0);
}

const Feature kCity {
    {
        { "user.syn_red_point", redPoints },
        { "user.do_guide", saveGuide },
        { "user.thief_gift", catchThief },
        { "user.energy_buy", buyEnergy },
    },
    { .begin = begin, .grow = [](Player& player) { player.attrs()["guide"].erase("A"); }, .newDay = newDay },
};

}
