/*
 * Sells gold for coins a limited number of times a day and gives extra rewards for reaching
 * certain counts. exchange raises "gold_buy_count", which sets both the price and the amount of
 * the next purchase; claim compares it with the requested box. newDay clears the count and the
 * list of claimed boxes together.
 */
#include "standin/Feature.h"

// Coins for gold, and the boxes of the day's count.
namespace {

constexpr int kTooLow = 20588, kLimitReached = 20556, kClaimed = 20894;

// Counts past the end use the last entry: with four entries, count 9 reads index 3.
int entryFor(const Value& list, int count) { return list[std::min(count, list.size() - 1)].toInt(); }

Value exchange(Player& player, const Value&)
{
    const Value rules = player.constant("gold_buy");
    const int count = player.attrs()["gold_buy_count"].toInt();
    if (player.lv() < rules["unlock_lv"].toInt())
        throw Refusal { kTooLow };
    if (count >= rules["init_buy"].toInt() + player.vip()["gold_buy"].toInt())
        throw Refusal { kLimitReached };
    const int gold = entryFor(rules["gift"], count);
    player.pay("coin", entryFor(rules["price"], count));
    player.gain("gold", gold);
    player.attrs().set("gold_buy_count", count + 1);
    return Value::record({ { "syn_data", player.syn() }, { "gold_buy_count", count + 1 },
        { "res", Value::record({ { "0", Value::record({ { "n", gold } }) } }) } });
}

Value claim(Player& player, const Value& params)
{
    const int count = params["num"].toInt();
    // The rewards are keyed by the count they need. They are copied because "gold" is overwritten
    // below, and the shared constants must stay as they are.
    const Value gifts = player.constant("gold_buy")["reward"][count].copyValues();
    const Value claimed = player.attrs()["gold_buy_gift"];
    if (!gifts || player.attrs()["gold_buy_count"].toInt() < count)
        throw Refusal { kOwnText, "兑换次数还不够。" };
    if (claimed.holds(count))
        throw Refusal { kClaimed };
    // Gold comes as a pair, a factor for the player's level and a fixed part: 200 and 1000 at
    // level 30 make 7000.
    if (const Value gold = gifts["gold"])
        gifts.set("gold", gold[0].toInt() * player.lv() + gold[1].toInt());
    player.gain(gifts);
    claimed.push(count);
    return Value::record({ { "syn_data", player.syn() }, { "gold_buy_gift", claimed } });
}

void newDay(Player& player)
{
    player.attrs().set("gold_buy_count", 0);
    player.attrs().set("gold_buy_gift", Value::list());
}

const Feature kGoldExchange { {
                                  { "user.gold_buy", exchange },
                                  { "user.gold_buy_reward", claim },
                              },
    { .begin = newDay, .newDay = newDay } };

}
