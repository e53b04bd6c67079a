#pragma once

#include "platform/display/Container.h"
#include "platform/value/Value.h"

// A robbery target's level, the powers of its teams and its zone.
class GraveOreOpInfo final : public Container {
public:
    static constexpr Point kSize { 220, 210 };

    void updateShow(const Value& target);
};
