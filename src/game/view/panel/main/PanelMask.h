#pragma once

#include "game/base/PanelBase.h"

class PanelTopIcon;

// What stands behind full screens in place of the city: a backdrop with the player's currencies.
class PanelMask final : public PanelBase {
public:
    PanelMask();
    ~PanelMask() override;

    void init() override;
    void clear() override;
    void setVisible(bool isVisible) override;

private:
    void showCurrencies(const Value& data);

    Ref<PanelTopIcon> m_currencies; // Null while a screen shows its own.
};
