#pragma once

#include "game/pf/EX_LOCAL.h"

// The game's own web channel. Purchases are paid on a page of the game server, so the payment relay calls the
// kept callbacks.
class EX_QZ88 final : public EX_LOCAL {
public:
    void buy(const Value& id, PayCall fun, Callback<void()> com) override;
    void login(Callback<void()> fun = {}) override;
    Value getConfig(const String& pf = {}) override;
};
