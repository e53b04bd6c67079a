#pragma once

#include "standin/Player.h"

// The other players: they fill the arena's ladder and talk in the chat. The lower the number, the stronger.
constexpr int kTownsfolk = 100;

// {uid, zone, name, portrait, border, lv, vip_lv, power, team}; the same number gives the same one.
Value townsman(const Player& player, int number);
int townsmanOf(const Value& uid); // 0 for anybody else.
Value asOthersSee(const Player& player); // Of the same form, without power and team.
