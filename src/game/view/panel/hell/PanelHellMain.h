#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

// The entrance of the hell tower: its door, how far the run has come, rules, shop and reset.
class PanelHellMain final : public PanelBase {
public:
    PanelHellMain();
    ~PanelHellMain() override;

    void init() override;
    void clear() override;
    std::string_view type() const override { return PANEL_ONE; }

    void initDataView(); // Once the run is known.
    void updateReset();

private:
    void addDoor();
    void addButtons();
    void askReset();
    void enter();
    void paid(const Value&); // A higher VIP level brings more resets.

    Ref<C_TextField> m_progress, m_resets;
    Ref<C_Button> m_reset;
    BusListeners m_listeners;
};
