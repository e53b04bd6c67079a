/*
 * Keeps a list of named callbacks and one repeating timer that calls them. Registering starts the
 * timer if none is live, and removing the last entry cancels it. Each beat looks every name up
 * again, so callbacks may change the list while it is being worked through.
 */
#include "game/manager/TimeManager.h"

#include "platform/app/Clock.h"

namespace {
constexpr double kPeriodMs = 1000;
}

TimeManager& TimeManager::instance()
{
    static TimeManager manager;
    return manager;
}

std::vector<TimeManager::Named>::iterator TimeManager::find(std::string_view name)
{
    return std::ranges::find(m_ticks, name, &Named::name);
}

void TimeManager::registerTick(std::string_view name, Tick tick)
{
    const auto known = find(name);
    // An entry whose callback is empty is filled in place, so it keeps its turn in the order.
    if (known == m_ticks.end())
        m_ticks.push_back({ String(name), std::move(tick) });
    else if (!known->tick)
        known->tick = std::move(tick);
    if (!m_timer || !m_timer->isLive())
        m_timer = Timer::repeating(kPeriodMs, [this] { this->tick(); });
}

void TimeManager::unregister(std::string_view name)
{
    if (const auto place = find(name); place != m_ticks.end())
        m_ticks.erase(place);
    if (m_ticks.empty() && m_timer)
        std::exchange(m_timer, nullptr)->cancel();
}

void TimeManager::tick()
{
    const int seconds = static_cast<int>(Clock::sinceStart() / 1000);
    std::vector<String> names;
    for (const Named& known : m_ticks)
        names.push_back(known.name);
    for (const String& name : names) {
        const auto place = find(name);
        if (place == m_ticks.end())
            continue; // Taken out by a callback before it.
        // The copy stays valid if the callback removes its own entry.
        const Tick callback = place->tick;
        if (callback)
            callback(seconds);
        else
            unregister(name); // Its owner has gone.
    }
}
