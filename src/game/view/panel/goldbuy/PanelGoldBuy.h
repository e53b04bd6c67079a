#pragma once

#include "game/base/PanelBase.h"

class C_Bar;

// Turns coins into gold a number of times a day; boxes along a bar reward the day's count.
class PanelGoldBuy final : public PanelBase {
public:
    PanelGoldBuy();
    ~PanelGoldBuy() override;

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

    void update_count(bool withBar);
    void setBtn(bool touchable); // An opening box keeps them locked all the same.
    void showEffect(int gold);
    void showboxEff(int count);

private:
    enum class BoxState : uint8_t { Ahead, Reached, Claimed };
    struct Tier {
        int count;
        Value gifts;
    };

    void readTiers();
    void readCounts(const Value& = {});
    double share(int count) const; // Of the bar.
    Point boxPlace(int count) const;
    BoxState stateOf(const Tier& tier) const;
    void showPrice();
    void showBoxes();
    void moveBar();
    void dropGold();
    void boxTapped(const Tier& tier);
    void boxOpened();
    void lock();
    void exchangePressed();
    void explainLimit() const;

    std::vector<Tier> m_tiers; // The lowest first.
    int m_allowance = 0, m_count = 0; // Of today.
    double m_fill = 0; // Where the bar stands, or is going.
    bool m_isWaiting = false;
    Ref<C_Bar> m_bar;
    Ref<Container> m_boxes, m_priceLine, m_opening;
    Ref<C_Button> m_exchange;
    Ref<C_TextField> m_countLine;
};
