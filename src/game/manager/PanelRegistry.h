#pragma once

#include "game/base/PanelBase.h"

#include <map>

// How a panel behaves among others, where it differs from most.
struct PanelTraits {
    // Native text inputs lie above everything.
    bool hasInputs = false; // They show while it is in front.
    bool coversInputs = false; // They stay hidden when a message box over it closes.

    // Full screens
    bool hidesMenu = false;
    bool hidesHome = false; // The home button.

    // The way back. A full screen replaces the last one if both have the same slot.
    bool keepsLast = false; // It does not.
    bool keepsStage = false; // It does not replace a stage.
    bool isStage = false; // It replaces nothing, and what it covers survives one step back more.
    bool outlivesBattle = false; // Comes back when the battle's result closes.
    bool isScreenLike = false; // A pop-up that leaves and comes back like a full screen.

    // Top-most panels stand on a mask that dims and blocks what is below.
    bool hasNoMask = false; // The mask stays where it is.
    bool hasClearMask = false; // It blocks, but doesn't dim.
    bool regainsMask = false; // The mask comes back when what covered the panel has gone.
    bool renewsMask = false; // It dims then, whatever it did there.
    bool closesByMask = false; // By a tap on the mask, unless it has a close button.
};

// The panel classes by name. Each registers itself in its own .cpp, so that no feature needs another's
// header:
//   static const bool isRegistered = registerPanel<PanelChat>("PanelChat", { .hasInputs = true });
class PanelRegistry {
public:
    using Factory = std::function<Ref<PanelBase>(const Value& args)>;
    static PanelRegistry& instance();

    void add(std::string_view name, Factory factory); // A name that is known is replaced, but for its traits.
    void setTraits(std::string_view name, const PanelTraits& traits) { m_traits[String(name)] = traits; }
    PanelTraits traits(std::string_view name) const;
    void remove(const String& name) { m_factories.erase(name); } // For tests.
    std::vector<String> names() const;
    // Null for an unknown name, which is noted as missing.
    Ref<PanelBase> create(std::string_view name, const Value& args = {}) const;

private:
    std::map<String, Factory, std::less<>> m_factories;
    std::map<String, PanelTraits, std::less<>> m_traits;
};

inline PanelTraits traitsOf(std::string_view panel) { return PanelRegistry::instance().traits(panel); }
inline PanelTraits traitsOf(const PanelBase& panel) { return traitsOf(panel.className()); }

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

template <class Panel> bool registerPanel(std::string_view name, const PanelTraits& traits)
{
    PanelRegistry::instance().setTraits(name, traits);
    return registerPanel<Panel>(name);
}
