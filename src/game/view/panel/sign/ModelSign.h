#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The monthly check-in. Spellings are given.
class ModelSign final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelSign";

    Value current_giftData = Value::record(); // What the item description pop-up shows: {id, count, issign}.
};
