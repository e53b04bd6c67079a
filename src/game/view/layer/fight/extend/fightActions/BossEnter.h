#pragma once

#include "game/view/layer/fight/extend/fightActions/CutScene.h"

class Container;
class Warrior;

// Shows the first boss of a wave that has an entrance alone before the dimmed battle, under a warning.
class BossEnter final : public CutScene {
public:
    BossEnter();
    ~BossEnter() override;

    void start() override;
    void cannel() override;

private:
    void wait();
    void waitForBoss();
    void dim();
    void show();
    void showWarning();
    void giveBack();

    Ref<Warrior> _boss; // Null once the battle has been given back.
    Ref<Container> _enterAnimation;
    bool m_isHolding = false;
};
