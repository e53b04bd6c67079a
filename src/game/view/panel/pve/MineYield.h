#pragma once

#include "platform/value/Value.h"

#include <array>

// What three teams would dig out of a mine in the chosen time.
struct MineYield {
    std::array<int, 3> powers {};
    int standard = 0; // The power that the player's level asks of a team; more counts only for VIPs.
    int gold = 0, relicMoney = 0;
    bool isDoubled = false;

    static MineYield of(const Value& teams);
    static int getTeamLvStandard();
};
