#pragma once

#include "game/base/PanelBase.h"

// Lists the borders that the player may choose from.
class PanelModifyBorder final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
};
