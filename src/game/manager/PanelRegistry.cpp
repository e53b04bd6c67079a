#include "game/manager/PanelRegistry.h"

#include "platform/app/Log.h"

PanelRegistry& PanelRegistry::instance()
{
    static PanelRegistry registry;
    return registry;
}

void PanelRegistry::add(std::string_view name, Factory factory)
{
    m_factories[String(name)] = std::move(factory);
}

Ref<PanelBase> PanelRegistry::create(std::string_view name, const Value& args) const
{
    const auto place = m_factories.find(name);
    if (place == m_factories.end()) {
        logLine("panels", "There is no " + String(name));
        return nullptr;
    }
    Ref<PanelBase> panel = place->second(args);
    panel->m_className = name;
    return panel;
}
