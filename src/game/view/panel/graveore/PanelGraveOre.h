#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

class GraveOreArrow;

// The mouth of the mine: one signpost to the player's own mine, one to robbery; rules and reports.
class PanelGraveOre final : public PanelBase {
public:
    PanelGraveOre();
    ~PanelGraveOre() override;

    void init() override;
    void clear() override;
    std::string_view type() const override { return PANEL_TWO; }

    void checkBtnTag(); // The red dot of the reports.

private:
    void addSceneEffect(const String& id);
    Ref<GraveOreArrow> addArrow(const char* type, Point place);
    void addButtons();
    void mineChanged(const Value&);
    void targetChanged(const Value&);
    void paid(const Value&); // A higher VIP level brings more robberies.

    Ref<GraveOreArrow> m_mining, m_robbery;
    Ref<Node> m_tag;
    BusListeners m_listeners;
};
