#pragma once

#include "game/base/PanelBase.h"

// The card of a weekday dungeon's step. Arguments: {comefrom, select, cycleSel}.
class PanelGraveCombat final : public PanelBase {
public:
    explicit PanelGraveCombat(const Value& args);

    void init() override;
    std::string_view type() const override { return PANEL_TWO; }
};
