#pragma once

#include "game/base/PanelBase.h"

// The rules of the check-in. A tap anywhere closes it.
class PanelSignState final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
};
