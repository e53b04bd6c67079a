#pragma once

#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/roleinfo/RoleParts.h"

// Base of the parts of the hero screen. They show the selected hero and follow it over the bus.
class PanelRoleTab : public PanelBase {
public:
    std::string_view type() const override { return PANEL_NODE; }
    void clear() override
    {
        m_listeners.clear();
        PanelBase::clear();
    }

protected:
    static constexpr double kWidth = 310, kHeight = 400;

    static ModelRole& heroes() { return model<ModelRole>(); }
    static AvatarData& hero() { return *heroes().select; }
    void initTab() { initNode(kWidth, kHeight, -1); }
    void listen(std::string_view event, const BusListener& listener) { m_listeners.add(event, listener); }

private:
    BusListeners m_listeners;
};
