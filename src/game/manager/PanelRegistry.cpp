/*
 * Builds panels from their names through registered factories, and keeps their traits in a table
 * of their own.
 */
#include "game/manager/PanelRegistry.h"

#include "platform/file/Assets.h"

PanelRegistry& PanelRegistry::instance()
{
    // Created on first use, so that static initialisers can register panels in whatever order they
    // run.
    static PanelRegistry registry;
    return registry;
}

void PanelRegistry::add(std::string_view name, Factory factory)
{
    m_factories[String(name)] = std::move(factory);
}

PanelTraits PanelRegistry::traits(std::string_view name) const
{
    const auto place = m_traits.find(name);
    return place == m_traits.end() ? PanelTraits {} : place->second;
}

std::vector<String> PanelRegistry::names() const
{
    std::vector<String> all;
    for (const auto& [name, factory] : m_factories)
        all.push_back(name);
    return all;
}

Ref<PanelBase> PanelRegistry::create(std::string_view name, const Value& args) const
{
    const auto place = m_factories.find(name);
    if (place == m_factories.end()) {
        AssetManager::noteMissing("panel", name);
        return nullptr;
    }
    Ref<PanelBase> panel = place->second(args);
    // Set after the factory returns, so a panel's constructor cannot read it yet.
    panel->m_className = name;
    return panel;
}
