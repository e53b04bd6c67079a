#pragma once

#include "game/base/Component.h"

// The player comments above everything else. Once there, it stays for the run.
class BarrageLayer final : public Component {
public:
    BarrageLayer();

    void init() override;
    std::string_view typeName() const override { return "comments"; }

    const Ref<Container> _barrageContainer; // Comments move on it.
};
