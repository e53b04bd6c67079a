#pragma once

#include "game/data/WarriorConfig.h"

// A hero.
class AvatarConfig final : public WarriorConfig {
public:
    Value turns;
    std::vector<String> gods; // Artifacts that belong to the hero.
    String starNeed; // Item id of the hero's fragments.
    int starMin = 0; // Star when first obtained.

    explicit AvatarConfig(const Value& row);
};
