#pragma once

#include "game/view/panel/hell/HellChoice.h"

// After a lost battle with few heroes left: leave the tower, or stay.
class PanelHellFightFail final : public HellChoice {
public:
    void init() override;
};
