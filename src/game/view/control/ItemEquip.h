#pragma once

#include "game/view/control/ItemCell.h"

class C_TextField;
class EquipData;
class Image;

// The cell of an item, of a currency, or of a hero's equipment slot. Its data is an EquipData, or a record
// {id, count, info, tag} of a currency; the tag tells what a tap does.
class ItemEquip : public ItemCell {
public:
    ItemEquip();
    ~ItemEquip() override;
    void init() override;
    void layout() override;
    void clear() override;

    void setSelect(bool isSelected); // The frame around it.
    void countVisible(bool isVisible);
    void setCountText(const String& text, uint32_t color = 0xFFFFFF); // On a band at the bottom.
    void showDress(); // Wipes the picture of the level before away; no touches meanwhile.
    void setStateVisible(bool isVisible); // Of a slot's marker.

    std::string_view typeName() const override { return "equip"; }

private:
    EquipData* item() const;
    String id() const;
    String tag() const;

    void addCount(int count);
    void addSlotMarks(const EquipData& slot);
    void onTouch(Event& event);
    void tapped();
    void endDress();

    Ref<Image> m_icon, m_band, m_frame;
    Ref<C_TextField> m_count;
    Ref<Node> m_state;
    Ref<Container> m_before; // While it is being wiped away.
    Ref<Node> m_dressLight;
};
