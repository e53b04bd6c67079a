#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

// The dialog of the player's own mine: the choice of a duration, its progress, or its yield.
class PanelGraveOreSelectType final : public PanelBase {
public:
    PanelGraveOreSelectType();
    ~PanelGraveOreSelectType() override;

    void init() override;
    void clear() override;
    std::string_view type() const override { return PANEL_THREE; }

private:
    void show(int title, const Ref<Node>& view);
    void mineFinished(const Value&);

    Ref<C_TextField> m_heading;
    Ref<Container> m_holder;
    BusListeners m_listeners;
};
