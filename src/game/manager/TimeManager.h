#pragma once

#include "platform/app/Loop.h"

#include <vector>

// The one ticker of the game: named callbacks, called each second with the whole seconds since the
// application started, in the order of registration. It runs while any is registered.
class TimeManager {
public:
    static TimeManager& instance();
    using Tick = Callback<void(int)>;

    void registerTick(std::string_view name, Tick tick); // A taken name keeps its callback.
    void unregister(std::string_view name);

private:
    struct Named {
        String name;
        Tick tick;
    };
    std::vector<Named>::iterator find(std::string_view name);
    void tick();

    std::vector<Named> m_ticks; // The request channel's comes first: the others read the clock that it moves.
    Ref<Timer> m_timer;
};
