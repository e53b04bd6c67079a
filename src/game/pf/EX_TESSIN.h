#pragma once

#include "game/pf/SdkChannel.h"

// The game loads while this channel logs in. It has a floating widget; a logout there ends the program.
class EX_TESSIN final : public SdkChannel {
public:
    EX_TESSIN();

    void init() override;
    void start() override;
    void stop() override;
    void exit() override;

private:
    void pay(const Value& list) override;
    void heard(const String& code, const String& level) override;
    void loginReported(const Value& notice);
};
