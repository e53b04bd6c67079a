#pragma once

#include "game/base/ModelBase.h"

// What the player's card and the settings share.
class ModelSetting final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelSetting";

    bool isFight = false; // The settings were opened from a battle; they set it back when they close.
};
