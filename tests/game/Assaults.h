#pragma once

#include "standin/Feature.h"

// Puts the stand-in's player before the battle of the tower's first floor, and gives him a mine to rob whose
// only team has the key 1.
inline void readyAssaults(Player& player)
{
    Feature::find("user.hell_change_stage")(player, Value::record({ { "pos", "504#202#0,0,0,0" } }));
    const Value run = player.record()["hell"];
    run["stage"].set(1, run["events"].size() - 1);
    player.attrs().set("grave_search_count", 2);
    player.gain("gold", player.constant("grave")["search_cost"][2].toInt());
    Feature::find("user.grave_search")(player, {});
}
