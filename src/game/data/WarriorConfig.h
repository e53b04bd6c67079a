#pragma once

#include "game/data/BaseConfig.h"

// A unit of the battle: monster, dragon or ball; heroes add to it.
class WarriorConfig : public BaseConfig {
public:
    static constexpr int SOUND_TALK = 0, SOUND_SKILL1 = 1, SOUND_SKILL2 = 2, SOUND_DEAD = 3;

    double rate = 3; // Actions in 10 seconds.
    int sp = 300; // Walking distance a second.
    double p1 = 0, p2 = 0, p3 = 0; // Primary stats gained a level, before the star's factor.
    std::vector<String> skills; // Entry 0 is the basic attack.
    String ranks; // Rank line; the rank in two digits follows it in a rank id.
    String job; // Empty without "tl".
    int sex = 0;
    std::vector<String> equip; // Equipment line of each slot.
    std::vector<String> sound; // Replaces the default names.
    double scale = 1;
    double width = 1000, height = 1300; // Battle units.

    WarriorConfig() = default;
    explicit WarriorConfig(const Value& row);

    String getSound(int type) const;
};
