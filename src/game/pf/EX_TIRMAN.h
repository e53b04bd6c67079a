#pragma once

#include "game/pf/SdkChannel.h"

// The game waits for the login of this channel, whose service wants to be woken before it shows a screen.
class EX_TIRMAN final : public SdkChannel {
public:
    EX_TIRMAN();

    void init() override;
    void start() override;
    void stop() override;
    void exit() override;

private:
    void askLogin() override;
    void pay(const Value& list) override;
    void heard(const String& code, const String& level) override;
};
