#pragma once

#include "game/base/PanelBase.h"

// When the chosen weekday dungeon opens, and what it gives. A tap beside it closes it.
class PanelCycleInfo final : public PanelBase {
public:
    void init() override;
    std::string_view type() const override { return PANEL_THREE; }
};
