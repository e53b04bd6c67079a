#pragma once

#include "game/base/Component.h"

#include <vector>

class C_Button;
class C_TextField;

// The currency boxes at the top of the screens. They keep themselves current; several bars may be alive at
// once. Screens make one and add it like any control.
class PanelTopIcon final : public Component {
public:
    // Which boxes, from left to right.
    static constexpr int TOPICON_ALL = 0; // Gold, coins, energy.
    static constexpr int TOPICON_GOLD = 1;
    static constexpr int TOPICON_COIN = 2;
    static constexpr int TOPICON_ENERGY = 3;
    static constexpr int TOPICON_GOLD_COIN = 4;
    static constexpr int TOPICON_GOLD_ENERGY = 5;
    static constexpr int TOPICON_COIN_ENERGY = 6;
    static constexpr int TOPICON_GOLD_COIN_WAGER = 7;

    static constexpr std::string_view TIMETICK = "paneltopicon_time_tick"; // A number for each bar follows.

    explicit PanelTopIcon(int type = TOPICON_ALL, double gap = 0);

    static constexpr std::string_view type() { return "panel_node"; }

    // Each does nothing without its box.
    void updateGold();
    void updateCoin();
    void updateEn();
    void updateWager();

    void init() override;
    void clear() override;

private:
    struct Box {
        Ref<Container> node;
        Ref<C_TextField> text;
        Ref<C_Button> add;
        bool isPulsing = false;
    };
    enum Kind : uint8_t { Gold, Coin, Energy, Wager };
    static const std::vector<Kind>& kindsOf(int type);

    void build(Kind kind, double x);
    void addWager(Container& box);
    void showAmount(Kind kind, int amount);
    void UPDATE_HEAD(const Value& data);
    void UPDATE_LVUP(const Value& data);
    void tick(int seconds);

    void open(Kind kind);
    void onBoxTouch(Kind kind, Event& event);
    void onEnergyTouch(Event& event);
    bool isOver(const Touch& touch) const;

    const int m_type;
    const double m_gap;
    const String m_tickName;
    std::array<Box, 4> m_boxes;
    bool m_showsDescription = false;
};
