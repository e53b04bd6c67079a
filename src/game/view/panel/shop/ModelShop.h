#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The shop that is on show.
class ModelShop final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ShopModel";

    String type; // "shop_normal" and others.
    Value config; // Its row of the shop table.
};
