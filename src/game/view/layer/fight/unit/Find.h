#pragma once

#include "game/view/layer/fight/unit/BaseUnit.h"

// Searches among the units of a battle. Of equals, the earlier in the list is found.
class Find final {
public:
    Find() = delete;

    struct Search {
        int bound = 0; // Only what is nearer counts; 0 finds what overlaps.
        bool checkZ = true;
        bool takesFirst = false; // Any unit within the bound will do.
    };
    static Warrior* getNearestWarrior(const WarriorList& list, const BaseUnit& source, Search search);
    static WarriorList getAOEList(const WarriorList& list, const Bullet& bullet);
};
