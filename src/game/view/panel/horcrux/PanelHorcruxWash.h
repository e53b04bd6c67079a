#pragma once

#include "game/view/panel/horcrux/PanelHorcruxPop.h"

// Rolls extra bonuses for a relic's stats; a roll waits until the player saves or rejects it.
class PanelHorcruxWash final : public PanelHorcruxPop {
public:
    using PanelHorcruxPop::PanelHorcruxPop;

    void init() override;
    void updateView() override;
    void showBtnGroup(); // Builds the buttons as the player's VIP level has them.
    void showWashAttribute(); // The bonuses and the roll, the buttons that go with them, and the stock.
    void showSaveEffect();

private:
    bool addWashRow(const Value& stat, double y); // True when it is at its cap.
    bool refuseAtLimit() const;
    void wash();
    void washVip();
    void send(const char* action);

    int openVipWashLevel = 0; // Known while the VIP wash shows locked.
    bool m_isAtLimit = false; // Every stat is at its cap.
    Ref<Container> m_column, m_washButtons, m_answerButtons;
};
