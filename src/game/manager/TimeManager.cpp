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

void TimeManager::registerTick(std::string_view name, Tick tick)
{
    if (Tick& known = m_ticks[String(name)]; !known)
        known = std::move(tick);
    if (!m_timer || !m_timer->isLive())
        m_timer = Timer::repeating(kPeriodMs, [this] { this->tick(); });
}

void TimeManager::unregister(std::string_view name)
{
    const auto place = m_ticks.find(name);
    if (place != m_ticks.end())
        m_ticks.erase(place);
    if (m_ticks.empty() && m_timer)
        std::exchange(m_timer, nullptr)->cancel();
}

void TimeManager::tick()
{
    const int seconds = static_cast<int>(Clock::sinceStart() / 1000);
    std::vector<String> names;
    for (const auto& [name, callback] : m_ticks)
        names.push_back(name);
    for (const String& name : names) {
        const auto place = m_ticks.find(name);
        if (place == m_ticks.end())
            continue; // Taken out by a callback before it.
        const Tick callback = place->second;
        if (callback)
            callback(seconds);
        else
            unregister(name); // Its owner has gone.
    }
}
