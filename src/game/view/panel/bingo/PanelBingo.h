#pragma once

#include "game/base/PanelBase.h"

class PanelBingoPlay;

// The screen of the three-card draw: the player's standing, the table, the hand's reward, and the button that
// plays or collects.
class PanelBingo final : public PanelBase {
public:
    enum class Pulse : uint8_t { Off, On };

    PanelBingo();
    ~PanelBingo() override;

    std::string_view type() const override { return PANEL_ONE; }
    void init() override;
    void clear() override;

    void setRankAndJifen(int rank, int jifen); // Place and score; 0 or less is none.
    void updateRewardName(const Value& reward = {}, Pulse pulse = Pulse::Off, int mul = 1);
    void showrank(const Value& rows);
    void setPlaybtn();
    void updateFreeTimes();
    void updateOnPay();
    void updateBtnEff();
    void updateBtn(bool isTouchable);
    void followState(); // The server may know another hand, or another day.

    static void advanceTutorial(); // If it is that of the three-card draw.

private:
    void addStanding();
    void addLinks();
    void addFoot();
    void showButtonState();
    void pressed();
    void play();
    void refusePlay();
    void playForCoins();
    void rewardClosed(const Value& data);
    void send(const char* action, const Value& data = {});

    Ref<PanelBingoPlay> m_table;
    Ref<C_TextField> m_rank, m_score, m_playsLeft;
    Ref<C_Button> m_button;
    Ref<Container> m_reward;
    Ref<Node> m_rankUp;
    bool isget = true; // The button plays; otherwise it collects.
    bool isShowScore = false;
};
