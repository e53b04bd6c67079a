#pragma once

#include "game/pf/SdkChannel.h"

// The game waits for the login of this channel, whose whole text is the proof. It has a floating window.
class EX_SORVELL final : public SdkChannel {
public:
    EX_SORVELL();

    void init() override;
    void exit() override;

private:
    void askLogin() override;
    void pay(const Value& list) override;
    void heard(const String& code, const String& level) override;
    void loginReported(const Value& text);
};
