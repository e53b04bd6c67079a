#pragma once

#include "game/base/PanelBase.h"
#include "game/utils/HoldRepeat.h"

// Asks how many of the bag's selected item to sell.
class PanelBagSell final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

private:
    void addCounter();
    void addStepper(const char* sign, int step, const Rect& box);
    void stepperTouched(Event& event, int step);
    void setCount(int count);
    void confirm();

    String m_itemId;
    int m_price = 0, m_held = 1, m_count = 1;
    Ref<Container> m_amounts;
    HoldRepeat m_hold;
    Point m_pressedAt;
    bool m_hasRepeated = false; // During this press.
};
