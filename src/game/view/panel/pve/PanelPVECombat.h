#pragma once

#include "game/base/PanelBase.h"

// A chapter's screen: the strip of its stages above the card of one. Its argument is that stage's record.
class PanelPVECombat final : public PanelBase {
public:
    explicit PanelPVECombat(const Value& stage);

    void init() override;
    std::string_view type() const override { return PANEL_TWO; }

private:
    bool isAtHeldStep() const;
};
