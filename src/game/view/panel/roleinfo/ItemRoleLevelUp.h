#pragma once

#include "game/base/ItemBase.h"
#include "game/utils/HoldRepeat.h"

class C_TextField;
class EquipData;

// An experience item: a tap on its button spends one on the selected hero, a hold one after the other, and
// the release sends them. Its data is {equip, count, index, pz}; it adds `uses`, those not sent yet.
class ItemRoleLevelUp final : public ItemBase {
public:
    ItemRoleLevelUp();
    ~ItemRoleLevelUp() override;

    void init() override;
    void clear() override;
    double width() const override;
    double height() const override;

private:
    const EquipData& item() const;
    int uses() const { return data()["uses"].toInt(); }
    void showCounts();
    void buttonTouched(Event& event);
    void useOne();
    void sendUses();

    Ref<C_TextField> m_count, m_uses;
    HoldRepeat m_hold;
    std::optional<Point> m_pressedAt;
};
