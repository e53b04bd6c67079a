#pragma once

#include "game/base/ModelBase.h"

// Holds the travelling merchant's id in the registry; the stay itself is kept by ModelRandomShop.
class ModelBusinessmen final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelBusinessmen";
};
