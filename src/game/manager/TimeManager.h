#pragma once

#include "platform/app/Loop.h"

#include <map>

// The one ticker of the game: named callbacks, called each second with the whole seconds since the
// application started. It runs while any is registered.
class TimeManager {
public:
    static TimeManager& instance();
    using Tick = Callback<void(int)>;

    void registerTick(std::string_view name, Tick tick); // A taken name keeps its callback.
    void unregister(std::string_view name);

private:
    void tick();

    std::map<String, Tick, std::less<>> m_ticks;
    Ref<Timer> m_timer;
};
