#pragma once

#include "game/view/panel/compose/PanelEquipPiece.h"
#include "game/view/panel/roleinfo/RoleParts.h"

class C_Button;
class Image;

// What a hero wears in a slot. Beside it stands the next piece, or where one of its materials is found.
class PanelEquipInfo final : public PanelEquipPiece {
public:
    PanelEquipInfo();
    ~PanelEquipInfo() override;

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;
    void showNode(std::string_view cl, std::string_view direct = "left", bool isEffect = true,
        std::optional<Point> self = {}) override;
    void closeNode() override;

private:
    void enter_Click();
    void EQUIP_DETAIL_SHOW(const Value& data);

    Ref<EquipData> m_slot;
    Ref<C_Button> m_button;
    Ref<Image> m_arrow;
    BusListeners m_listeners;
};
