#pragma once

#include "platform/app/Loop.h"

#include <chrono>

// Delivers answers and timers until the condition holds; false after 10 seconds.
template <class Condition> bool runLoopUntil(Condition condition)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end)
            return false;
        Loop::instance().wait(std::min(Timer::msToNext(), 100.0));
        Loop::instance().deliver();
        Timer::fireDue();
    }
    return true;
}
