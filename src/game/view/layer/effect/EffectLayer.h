#pragma once

#include "game/base/Component.h"

// Where toasts, notices and effects over the whole screen are shown. Each login brings a new one.
class EffectLayer final : public Component {
public:
    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "effects"; }
};
