#pragma once

#include "game/base/PanelBase.h"

// The ranking of the three-card draw, as the model holds it.
class PanelBingoRank final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_TWO; }
    void init() override;

private:
    void addValue(const String& label, int value, Point start); // 0 or less is none.
    void addOwnReward(int place);
};
