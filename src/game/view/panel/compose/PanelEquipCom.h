#pragma once

#include "game/view/panel/compose/PanelEquipPiece.h"

// The next piece of the selected slot and its materials; docked at the slot's pop-up.
class PanelEquipCom final : public PanelEquipPiece {
public:
    PanelEquipCom();
    ~PanelEquipCom() override;

    std::string_view type() const override { return PANEL_NODE; }
    void init() override;

private:
    bool hasMaterials() const;
    void addMaterials();
    void enter_Click();

    Ref<EquipData> m_slot;
};
