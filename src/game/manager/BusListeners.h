/*
 * Records each registration made through it and withdraws them in one go, at the latest on
 * destruction; copying is barred, so two objects cannot hold the same registrations.
 */
#pragma once

#include "game/manager/DispatchManager.h"

// Listeners on the bus that leave it together.
class BusListeners {
public:
    BusListeners() = default;
    BusListeners(const BusListeners&) = delete;
    BusListeners& operator=(const BusListeners&) = delete;
    ~BusListeners() { clear(); }

    void add(std::string_view event, const BusListener& listener)
    {
        DispatchManager::instance().registerListener(event, listener);
        m_listeners.emplace_back(event, listener);
    }
    void clear()
    {
        // The list is emptied first, so a nested clear finds nothing left.
        for (const auto& [event, listener] : std::exchange(m_listeners, {}))
            DispatchManager::instance().unregisterListener(event, listener);
    }

private:
    std::vector<std::pair<String, BusListener>> m_listeners;
};
