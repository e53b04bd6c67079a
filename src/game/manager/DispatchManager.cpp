#include "game/manager/DispatchManager.h"

DispatchManager& DispatchManager::instance()
{
    static DispatchManager manager;
    return manager;
}

void DispatchManager::registerListener(std::string_view name, BusListener listener)
{
    auto& listeners = m_listeners.try_emplace(String(name)).first->second;
    const auto known = std::ranges::find(listeners, listener);
    if (known != listeners.end() && known->isLive())
        return;
    // The dead go, as a new listener may have the address of one. A walk under way keeps its places.
    if (m_dispatches == 0)
        std::erase_if(listeners, [](const BusListener& one) { return !one; });
    else if (known != listeners.end())
        *known = nullptr;
    listeners.push_back(std::move(listener));
}

void DispatchManager::unregisterListener(std::string_view name, const BusListener& listener)
{
    const auto place = m_listeners.find(name);
    if (place != m_listeners.end())
        std::erase(place->second, listener);
}

void DispatchManager::dispatch(std::string_view name, const Value& data)
{
    const auto place = m_listeners.find(name);
    if (place == m_listeners.end())
        return;
    const auto& listeners = place->second; // Names are never taken out of the map.
    struct Walk {
        int& count;
        ~Walk() { --count; }
    } const walk { ++m_dispatches };
    for (size_t index = 0; index < listeners.size(); ++index)
        listeners[index](data);
}
