#pragma once

#include "game/base/ItemBase.h"
#include "game/utils/HoldRepeat.h"

class EquipData;
class ItemEquip;

// The tile of a dragon food. Tapping or holding it adds units to the preview, its badge takes one back;
// nothing is sent. Its data is an entry of ModelDragon::getDragonStuffs.
class ItemDragonStuffs final : public ItemBase {
public:
    ItemDragonStuffs();
    ~ItemDragonStuffs() override;
    void init() override;
    void clear() override;
    double width() const override;
    double height() const override;

private:
    EquipData& stack() const;
    int selected() const { return data()["selectNum"].toInt(); }
    void cellTouched(Event& event);
    void select();
    void clearSelect();
    void changeSelection(int units);
    void showCount();

    Ref<ItemEquip> m_cell;
    Ref<Container> m_badge;
    HoldRepeat m_repeat { 0.03 };
    bool m_isPressed = false; // And the finger has not left the tile since.
};
