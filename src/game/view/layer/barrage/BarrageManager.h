#pragma once

#include "platform/display/Container.h"

// Moves the players' comments over the screens.
class BarrageManager final {
public:
    static BarrageManager& instance();

    void init(Ref<Container> container) { _stage = std::move(container); }

    Ref<Container> _stage; // The comments move on it; null before the first login screen.
};
