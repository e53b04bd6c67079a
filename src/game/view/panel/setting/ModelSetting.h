#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The portraits and borders that the player may choose from, and where the settings were opened.
class ModelSetting final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelSetting";
    static constexpr int kHeadsOfARow = 4;

    bool isFight = false; // From a battle; the settings clear it when they close.

    // Rows: a title {txt}, a line {herodesc}, or a list of portraits {id, res, border}.
    Value getHeadBindList() const;
    Value getBorderBindList() const; // [{txt, border, type, islock}]
};
