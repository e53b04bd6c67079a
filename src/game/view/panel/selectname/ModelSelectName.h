#pragma once

#include "game/base/ModelBase.h"

// What the player chose while creating the role.
class ModelSelectName final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelSelectName";

    String selectId; // Hero id; empty while none is chosen.
    int sex = -1; // -1 while none is chosen.

    void clear() override
    {
        selectId.clear();
        sex = -1;
    }
};
