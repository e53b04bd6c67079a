#pragma once

#include "game/pf/EX_LOCAL.h"

// The game's own web channel. Purchases are paid on a page of the game server, so the payment relay calls the
// kept callbacks.
class EX_QZ88 : public EX_LOCAL {
public:
    EX_QZ88();

    void buy(const Value& id, PayCall fun, Callback<void()> com) override;
    void login(Callback<void()> fun = {}) override;

protected:
    explicit EX_QZ88(std::string_view channel)
        : EX_LOCAL(channel)
    {
    }
};
