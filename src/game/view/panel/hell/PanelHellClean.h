#pragma once

#include "game/view/panel/hell/HellChoice.h"

// Before a run: walk in from the first floor, or pay to jump ahead.
class PanelHellClean final : public HellChoice {
public:
    void init() override;

private:
    void jump();
    void choose(std::string_view event);

    int m_price = 0;
};
