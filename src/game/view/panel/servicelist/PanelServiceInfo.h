#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

// The right side of the zone chooser: the zones of a group, or those in which the player has roles.
class PanelServiceInfo final : public PanelBase {
public:
    PanelServiceInfo();

    std::string_view type() const override { return PANEL_NODE; }
    void init() override;
    void clear() override;

private:
    void updateZones(const Value& data);
    void showOwn(const Value& reply);
    void show(const Value& zones);

    Ref<C_TextField> m_heading, m_empty;
    BusListeners m_listeners;
};
