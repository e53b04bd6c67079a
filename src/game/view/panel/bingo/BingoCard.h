#pragma once

#include "game/view/panel/bingo/ModelBingo.h"
#include "platform/display/Container.h"

class Image;

// One card on the table of the three-card draw. Its pivot lies in its middle, about which it turns.
class BingoCard final : public Container {
public:
    static constexpr Point kSize { 200, 340 };

    BingoCard();
    ~BingoCard() override;

    // On its back, once it is on the stage. Without an item it stays a back.
    void build(const BingoHand::Card& card, int index, Callback<void()> onTap);
    void showPrice(std::optional<int> coins); // None is free.
    void showFace();
    void flip(Callback<void()> onFace, Callback<void()> onEnd);
    bool isTurning() const { return !touchable(); }
    void showEffects(const char* front, const char* back); // Each may be null.

private:
    void addFace(const BingoHand::Card& card);

    Ref<Image> m_background;
    Ref<Container> m_backEffect, m_face, m_price, m_frontEffect;
};
