#pragma once

#include "game/base/PanelBase.h"

// Lists all tiers of the kind in ModelActivity::_showGiftId.
class PanelAmassLogin final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
};
