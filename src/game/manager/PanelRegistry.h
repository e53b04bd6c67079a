#pragma once

#include "game/base/PanelBase.h"

#include <map>

// The panel classes by name. Each registers itself in its own .cpp, so that no feature needs another's
// header:
//   static const bool isRegistered = registerPanel<PanelBag>("PanelBag");
class PanelRegistry {
public:
    using Factory = std::function<Ref<PanelBase>(const Value& args)>;
    static PanelRegistry& instance();

    void add(std::string_view name, Factory factory); // A name that is known is replaced.
    void remove(const String& name) { m_factories.erase(name); } // For tests.
    std::vector<String> names() const;
    // Null for an unknown name, which is noted as missing.
    Ref<PanelBase> create(std::string_view name, const Value& args = {}) const;

private:
    std::map<String, Factory, std::less<>> m_factories;
};

// The constructor gets the arguments given to showPanel, if it takes a value.
template <class Panel> bool registerPanel(std::string_view name)
{
    PanelRegistry::instance().add(name, [](const Value& args) -> Ref<PanelBase> {
        if constexpr (std::is_constructible_v<Panel, const Value&>)
            return make<Panel>(args);
        else
            return make<Panel>();
    });
    return true;
}
