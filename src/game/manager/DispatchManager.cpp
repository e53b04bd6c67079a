#include "game/manager/DispatchManager.h"

DispatchManager& DispatchManager::instance()
{
    static DispatchManager manager;
    return manager;
}

void DispatchManager::registerListener(std::string_view name, BusListener listener)
{
    auto& listeners = m_listeners.try_emplace(String(name)).first->second;
    if (std::find(listeners.begin(), listeners.end(), listener) == listeners.end())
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
    for (size_t index = 0; index < listeners.size(); ++index)
        listeners[index](data);
}
