#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The player's friends. The server tells of none so far.
class ModelFriend final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelFriend";

    Value _friends = Value::list();
};
