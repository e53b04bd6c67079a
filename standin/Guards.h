#pragma once

#include "standin/Battle.h"

// Teams whose wounds last from one battle to the next: in the tower and in the mines.
// A team is [front, bench] of unit records; wounds are a list of {id, hpp, mpp}.

String drawName(Player& player); // Of a made-up player.
std::vector<String> allHeroes(const Player& player);
Value drawTeam(Player& player, int lv, std::vector<String>& heroes); // Five, who leave the list.

// The fallen of both sides stay out. The heroes' state is hero id to {hpp, mpp}.
Value describeAssault(Player& player, int mode, const char* map, const Value& myTeam, const Value& heroes,
    const Value& guards, const Value& wounds);

// They take what a battle's result says of each unit.
void noteHeroes(const Value& heroes, const Value& told);
void noteWounds(const Value& wounds, const Value& told);
