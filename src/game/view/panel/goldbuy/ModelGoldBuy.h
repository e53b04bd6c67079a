#pragma once

#include "game/base/ModelBase.h"

// Holds the gold exchange's id in the registry; its counts are kept in the player's attrs.
class ModelGoldBuy final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelGoldBuy";
};
