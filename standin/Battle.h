#pragma once

#include "standin/Player.h"

// What the battles of all modes share.

constexpr int kWin = 1;

int newSeed(Player& player); // Another one for each battle, the same in each run.
// Draws from [[{item id: count}, chance], …]; the same seed draws the same.
Value drawRewards(const Value& chances, int seed);

// A battle that the server describes itself, against a list of {id, lv, star, rank, boss}: for arena, tower
// and mines.
Value describeBattle(
    const Player& player, int mode, const char* map, const Value& myTeam, const Value& rivals, int seed);
