/*
 * Raises relics by attempts and changes their stats by washing. Each call first builds a Relic,
 * which refuses one that the player lacks or has not unlocked and gathers its config, table row
 * and state. A wash leaves its changes waiting in "wash_save"; save adds them to "wash_add",
 * reject drops them, and roll refuses to go on while any are waiting. The state is the player's
 * own, so what is set on it needs no storing back.
 */
#include "standin/Feature.h"

// Relics: attempts that gather luck towards a level, and washes whose roll is saved or rejected.
namespace {

constexpr int kLeastLuck = 8, kLuckSpread = 8;
constexpr int kVipWashOpen = 2;
// What a roll changes, in percent of the stat's cap.
constexpr int kWorstRoll = -8, kBestRoll = 20, kWorstVipRoll = 5, kBestVipRoll = 30;

struct Relic {
    // The gate picks which level of "unlock_lv" applies, the one for raising or the one for
    // washing.
    Relic(const Player& player, const Value& params, int gate)
        : id(params["hid"].toText())
        , config(player.constant("hor"))
        , row(player.tables()["horcrux"][id])
        , state(player.attrs()["horcrux"][id])
        , lv(state["lv"].toInt())
    {
        if (state.isNone() || player.lv() < row["unlock_lv"][gate].toInt())
            throw Refusal { kOwnText, "队伍达到" + row["unlock_lv"][gate].toText() + "级后开放。" };
    }

    double capOf(const Value& stat) const
    {
        // Rounding comes first because products of doubles can land just above a whole number: 100
        // * 0.07 gives 7.000000000000001, which ceil alone would make 8.
        return std::ceil(roundTo(row["attrs"][stat].toNumber(0) * config["lv_attr"][lv - 1].toNumber(0), 6));
    }
    Value washReply(Player& player) const
    {
        return Value::record(
            { { "horcrux", Value::record({ { id, state } }) }, { "syn_data", player.syn() } });
    }

    // Members are built in this order, and it matters: row and state look up the id, and lv reads
    // the state.
    String id;
    Value config, row, state;
    int lv;
};
constexpr int kRelicGate = 0, kWashGate = 1;

// The steps of a level are [luck, percent]: from that luck on an attempt has that chance.
int chanceOf(const Value& steps, int luck)
{
    // The last step reached wins, so the steps must rise in luck. With [10, 5] and [30, 50], luck
    // 9 gives 0, 29 gives 5 and 30 gives 50.
    int percent = 0;
    for (const Value& step : steps.items())
        if (luck >= step[0].toInt())
            percent = step[1].toInt();
    return percent;
}

Value levelUp(Player& player, const Value& params)
{
    const Relic relic(player, params, kRelicGate);
    // The player's level caps the relic's: if "lv_up" is 10, a player of level 35 can bring a
    // relic to 3.
    if (relic.lv >= std::min(relic.config["lv_limit"].toInt(), player.lv() / relic.config["lv_up"].toInt()))
        throw Refusal { kOwnText, "这件遗物现在不能再升级了。" };
    player.pay("horcrux_money", relic.row["lv_cost"][relic.lv - 1].toInt());
    // An attempt adds 8 to 15 luck, which counts at once for its own chance. A failure keeps the
    // luck, a success sets it back to 0, and the price is due either way.
    const int luck = relic.state["lv_luck"].toInt() + kLeastLuck + player.chance(kLuckSpread);
    const bool isRaised = player.chance(100) < chanceOf(relic.config["lv_luck"][relic.lv], luck);
    relic.state.set("lv", relic.lv + isRaised);
    relic.state.set("lv_luck", isRaised ? 0 : luck);
    return Value::record({ { "horcrux", relic.state }, { "syn_data", player.syn() } });
}

Value roll(Player& player, const Relic& relic, int worst, int best)
{
    if (!relic.state["wash_save"].isEmpty())
        throw Refusal { kOwnText, "请先保存或放弃上一次洗练。" };
    for (const auto& [stat, base] : relic.row["attrs"].entries()) {
        // The + 1 makes the best roll reachable. With a cap of 50, a roll of -8 is a change of -4
        // and one of 20 a change of 10.
        const double change = relic.capOf(stat) * (worst + player.chance(best - worst + 1)) / 100;
        // A loss can't exceed what washing has added so far: with 3 added, -4 becomes -3.
        relic.state["wash_save"].set(
            stat, std::max(numberToInt(std::ceil(change)), -relic.state["wash_add"][stat].toInt()));
    }
    return relic.washReply(player);
}

Value wash(Player& player, const Value& params)
{
    const Relic relic(player, params, kWashGate);
    player.pay(relic.config["wash_cost"]);
    return roll(player, relic, kWorstRoll, kBestRoll);
}

Value washVip(Player& player, const Value& params)
{
    const Relic relic(player, params, kWashGate);
    if (player.vip()["horcrux_wash"] != kVipWashOpen)
        throw Refusal { kOwnText, "贵宾等级不足。" };
    player.pay("coin", relic.config["wash_vip_cost"].toInt());
    return roll(player, relic, kWorstVipRoll, kBestVipRoll);
}

Value reject(Player& player, const Value& params)
{
    const Relic relic(player, params, kWashGate);
    relic.state.set("wash_save", Value::record());
    return relic.washReply(player);
}

Value save(Player& player, const Value& params)
{
    const Relic relic(player, params, kWashGate);
    const Value saved = relic.state["wash_add"];
    // The sum stays between 0 and the cap: 45 and a change of 10 under a cap of 50 give 50.
    for (const auto& [stat, change] : relic.state["wash_save"].entries())
        saved.set(stat, std::clamp(saved[stat].toNumber(0) + change.toNumber(0), 0.0, relic.capOf(stat)));
    // Empties "wash_save" and builds the reply, so it has to follow the loop that reads the
    // changes.
    return reject(player, params);
}

void begin(Player& player)
{
    const Value relics = Value::record();
    for (const auto& [id, row] : player.tables()["horcrux"].entries())
        relics.set(id,
            Value::record({ { "lv", 1 }, { "lv_luck", 0 }, { "wash_add", Value::record() },
                { "wash_save", Value::record() } }));
    player.attrs().set("horcrux", relics);
}

void grow(Player& player)
{
    // Relies on the records that begin has made.
    player.attrs()["horcrux"]["H01"].set("lv", 2);
    player.gain("I4609", 60);
}

const Feature kRelics { {
                            { "user.horcrux_level_up", levelUp },
                            { "user.horcrux_wash", wash },
                            { "user.horcrux_wash_vip", washVip },
                            { "user.horcrux_wash_agree", save },
                            { "user.horcrux_wash_disagree", reject },
                        },
    { .begin = begin, .grow = grow } };

}
