#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"
#include "game/view/panel/bingo/BingoCard.h"

// The table of the three-card draw: today's treasures and the hand. A tap on a card asks for another one.
class PanelBingoPlay final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_NODE; }
    void init() override;
    void clear() override;

    void followState(); // Shows the player's hand, if that is another one.

private:
    void layOut();
    void deal(const Value& data);
    void showHand(const Value& = {}); // As it lies.
    void redraw(const Value& reply);
    void showTreasures(const Value& data);

    BingoCard& showReward(int index); // Builds that card anew, on its back.
    void flip(BingoCard& card);
    bool isTurning() const; // Some card.
    void showPrices();
    void updateEffect();
    void playSound();
    void tapped(int index);
    void askRedraw(int index);

    BusListeners m_listeners;
    BingoHand _reward;
    bool _isResetone = false; // Cards may be redrawn.
    std::array<Ref<BingoCard>, BingoHand::kCards> m_cards;
    Ref<Container> m_treasures;
};
