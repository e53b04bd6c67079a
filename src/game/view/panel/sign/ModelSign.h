#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The monthly check-in.
class ModelSign final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelSign";

    Value current_giftData = Value::record(); // What the item description pop-up shows: {id, count, issign}.

    // Whether today's check-in is still open: the one for all, or its second reward for higher VIP levels.
    bool checkNormalTag() const;
    bool checkVipTag() const;
    bool checkAllTag() const { return checkVipTag() || checkNormalTag(); }
};
