#pragma once

#include "game/base/Component.h"

// The chest of the chapter on screen, for all stars of the current mode. It bobs until it is claimed.
class StarChest final : public Component {
public:
    void init() override;

    void changeGiftStatus(); // The server has given its contents.

private:
    enum class State : uint8_t { NotFull, Claimable, Claimed };

    void show(State state);
    void getGift(Event&);

    State m_state = State::NotFull;
};
