#pragma once

#include "game/base/Component.h"

// A running mine: time left, yield so far and per hour.
class PanelGraveOreFinding final : public Component {
public:
    void init() override;
    void clear() override;

private:
    void showProgress();
    void tick(int);
    void giveUp();

    Ref<Container> m_timeLeft, m_yield;
};
