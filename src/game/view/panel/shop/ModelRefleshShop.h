#pragma once

#include "game/base/ModelBase.h"

// Holds the mystery shop's id in the registry; every stock is kept by ModelShop.
class ModelRefleshShop final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelMysteryShop";
};
