#pragma once

#include "game/base/PanelBase.h"

// Lists the portraits that the player may choose from.
class PanelModifyHead final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
};
