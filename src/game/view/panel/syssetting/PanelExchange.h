#pragma once

#include "game/base/PanelBase.h"

// Asks for a gift code.
class PanelExchange final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
};
