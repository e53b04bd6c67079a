#pragma once

#include "game/base/Component.h"

#include <map>

// How much the player has spent for the ranking, with a box of rewards at each tier.
class SpendingBar final : public Component {
public:
    static constexpr double kHeight = 140;

    explicit SpendingBar(Callback<void(int threshold)> claim);

    void init() override;
    void updateBox(int threshold);

private:
    struct Box {
        Ref<Container> place;
        size_t position;
    };
    void tapped(int threshold);

    const Callback<void(int)> m_claim;
    std::map<int, Box> m_boxes; // By threshold.
};
