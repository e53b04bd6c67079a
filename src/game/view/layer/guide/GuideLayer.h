#pragma once

#include "game/base/Component.h"

// The tutorial, above the city and below the effects. Each login brings a new one.
class GuideLayer final : public Component {
public:
    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "tutorial"; }
};
