#pragma once

#include "game/view/panel/horcrux/PanelHorcruxPop.h"

class C_Bar;

// Raises a relic by attempts that gather luck, one a tap or by the clock.
class PanelHorcruxLevelup final : public PanelHorcruxPop {
public:
    explicit PanelHorcruxLevelup(const Value& row);
    ~PanelHorcruxLevelup() override;
    void init() override;
    void clear() override;
    void close_Click(Event& event) override;

    void updateView() override;
    void updateLevelup(double addLuckValue); // After an attempt that brought no level.
    void startAutoLevelup();
    void stopAutoLevelup();

    // False from an attempt until its luck has been told; only the clock waits for it.
    bool isCanLevelup = true;

private:
    bool mayTurn() override;
    void addLevels();
    void addControls();
    void showAmounts();
    void showMode();
    double luckShare() const;
    int cost() const;
    bool offersAuto() const;
    bool attempt(); // False when it was refused here.
    void tick();

    Ref<C_Bar> m_bar;
    Ref<Container> m_amounts, m_costs, m_controls;
    Ref<C_Button> m_stop;
    Ref<Animatable> m_timer; // Only in automatic mode.
};
