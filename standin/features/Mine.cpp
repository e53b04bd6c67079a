#include "platform/app/Clock.h"
#include "standin/Battle.h"
#include "standin/Feature.h"

// The mining line-up and robberies.
namespace {

constexpr int kMine = 3;

Value hang(Player& player, const Value& params)
{
    constexpr int kGoldPerMinute = 10;
    const Value output = Value::record({ { "gold", params["type"].toInt() * kGoldPerMinute } });
    const Value mine = Value::record({ { "mode", params["type"] }, { "t", Value::date(Clock::now()) },
        { "output", output }, { "teams", params["teams"] } });
    player.attrs().set("grave", mine);
    return Value::record({ { "grave", mine } });
}

Value start(Player& player, const Value& params)
{
    const Value battle = player.attrs()["grave_battle"];
    battle.set("battle_t", Value::date(Clock::now()));
    const int count = player.attrs()["grave_battle_count"].toInt() + 1;
    player.attrs().set("grave_battle_count", count);
    return Value::record({ { "battle_t", battle["battle_t"] }, { "grave_battle_count", count },
        { "init_data",
            describeBattle(player, kMine, "M04", params["myteam"],
                { { "W010", "W014", "W010" }, player.lv() }, newSeed(player)) } });
}

Value settle(Player& player, const Value& params)
{
    const bool isRobbed = params["sign"] == kWin;
    if (isRobbed)
        player.gain("gold", 2000);
    return Value::record({ { "syn_data", player.syn() }, { "grave_battle", player.attrs()["grave_battle"] },
        { "is_rob_success", isRobbed } });
}

const Feature kMines { {
                           { "user.grave_hang", hang },
                           { "user.pk_combat_grave_init", start },
                           { "user.pk_combat_grave", settle },
                       },
    [](Player& player) {
        player.attrs().set("grave_battle", Value::record());
        player.attrs().set("grave_battle_count", 0);
    } };

}
