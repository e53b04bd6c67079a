#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// Reads the relics, which strengthen every hero of the player.
class ModelHorcrux final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelHorcrux";

    bool isEffecting
        = false; // While a level-up or wash plays; the relic screens and the top bar wait for it.

    Value getTotalAttributes() const; // Stat to bonus, all relics together.
};
