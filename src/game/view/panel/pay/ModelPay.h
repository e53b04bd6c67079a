#pragma once

#include "game/base/ModelBase.h"

class ModelPay final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelPay";

    int _order = 0; // Order value of the highlighted product; 0 is none.
};
