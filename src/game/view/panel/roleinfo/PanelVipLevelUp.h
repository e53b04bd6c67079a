#pragma once

#include "game/view/panel/roleinfo/LevelNotice.h"

// Shows the player's old and new VIP badge, and leads to what the new one brings.
class PanelVipLevelUp final : public LevelNotice {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;

private:
    void addBadge(int level, double x, double scale);
    void showBenefits();
};
