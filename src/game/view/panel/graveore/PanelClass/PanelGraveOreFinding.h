#pragma once

#include "game/base/Component.h"
#include "game/utils/Countdown.h"

// A running mine: time left, yield so far and per hour.
class PanelGraveOreFinding final : public Component {
public:
    void init() override;
    void clear() override;

private:
    void showProgress();
    void giveUp();

    Ref<Container> m_timeLeft, m_yield;
    Countdown m_countdown { "PanelGraveOreFinding_timetick" };
};
