#include "standin/Battle.h"
#include "standin/Feature.h"

// Battles of the hell tower.
namespace {

constexpr int kHell = 6;

Value start(Player& player, const Value& params)
{
    const int floor = params["stage"].toInt();
    return Value::record({ { "stage", params["stage"] },
        { "init_data",
            describeBattle(player, kHell, "M08", params["myteam"], { { "W003", "W005", "W004" }, 10 + floor },
                newSeed(player)) } });
}

Value settle(Player& player, const Value& params)
{
    const Value rewards = Value::record();
    if (params["sign"] == kWin) {
        rewards.set("hell_token", 10);
        rewards.set("gold", 1000);
        player.gain(rewards);
    }
    // Wounds stay.
    const Value heroes = player.attrs()["hell_avatars"];
    for (const Value& unit : params["my_info"].items())
        heroes.set(unit["id"], Value::record({ { "hpp", unit["hpp"] }, { "mpp", unit["mpp"] } }));
    return Value::record(
        { { "syn_data", player.syn() }, { "rewards", rewards }, { "hell_avatars", heroes } });
}

const Feature kHellBattles { {
                                 { "user.pk_combat_hell_init", start },
                                 { "user.pk_combat_hell", settle },
                             },
    [](Player& player) { player.attrs().set("hell_avatars", Value::record()); } };

}
