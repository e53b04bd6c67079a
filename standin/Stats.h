#pragma once

#include "standin/Player.h"

// The stats that a unit fights with, as {stat: number}. They come out as the client shows them.

// Of another player's hero or a monster {id, lv, star, rank, boss}, who wears all that the rank allows.
Value statsOfRival(const Player& player, const Value& unit);
// With what it wears, and what the player's artifacts, dragons and relics add.
Value statsOfHero(const Player& player, const String& id);
Value unitRow(const Player& player, const String& id); // Of the table of heroes or that of monsters.
int usualRank(int lv); // Of a rival: a little behind what the level allows.

int powerOfRivals(const Player& player, const Value& team); // [front, bench] of unit records.
int powerOfHeroes(const Player& player, const Value& team); // Of ids; those who are not owned count nothing.
