#pragma once

#include "game/base/PanelBase.h"

struct Reward;

// What today's check-in brings. It opens before the player has it.
class PanelSignInfo final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

private:
    void addCell(const Reward& reward, Point top);
};
