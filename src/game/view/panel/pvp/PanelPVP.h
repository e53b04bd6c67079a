#pragma once

#include "game/base/PanelBase.h"
#include "game/utils/Countdown.h"

// The arena: rivals to challenge, the ranking, and the player's last battles.
class PanelPVP final : public PanelBase {
public:
    enum Tab { Challenge, Ranking, Records };

    PanelPVP();
    ~PanelPVP() override;

    void init() override;
    void clear() override;

    int selectedTab() const;
    void initTitle();
    void bind(const Value& list); // Builds the selected tab anew.
    void updateCount(bool flag); // With the flag the action button too.
    void updateTime();

private:
    void send(const char* action, const Value& data = Value::record());
    void addChallengeHeader();
    void addRankingHeader();
    void addRank(int label, int rank, int noRank, Point start);
    void addPower(Point start);
    void getGift();
    void addFooter();
    void removeFooter();
    void checkTime();
    void showTime(const String& time);
    void updateState();
    void act();
    void listFilled();

    Ref<Container> m_header;
    Ref<Container> m_footer; // Null on the other tabs, and so are its parts.
    Ref<C_TextField> m_count, m_time;
    Ref<C_Button> m_action; // Its name is its mode.
    Ref<Node> m_price;
    Countdown m_coolDown;
};
