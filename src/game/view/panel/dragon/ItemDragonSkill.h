#pragma once

#include "game/base/ItemBase.h"

class Animatable;

// The row of a dragon's slot: its price while it is locked, then its level and what it gives. A tap selects
// it; holding it describes it.
class ItemDragonSkill final : public ItemBase {
public:
    static constexpr double kWidth = 300, kHeight = 95;

    ItemDragonSkill();
    ~ItemDragonSkill() override;
    void init() override;
    void clear() override;
    double width() const override { return kWidth; }
    double height() const override { return kHeight; }

private:
    void addLockedLook();
    void addUnlockedLook();
    void playUnlock();
    void unlockStep(double seconds, Callback<void()> step);
    void endUnlock();
    void onTouch(Event& event);
    void describe(Point finger);
    void endDescription();
    void select();

    Ref<Node> m_price, m_mask, m_lock;
    Ref<Animatable> m_hold;
    bool m_isUnlocking = false;
    bool m_isDescribed = false;
};
