#pragma once

#include "game/pf/SdkChannel.h"

// The game loads while this channel logs in; a login is a bare token. Its service answers the back key.
class EX_PRAXEL final : public SdkChannel {
public:
    EX_PRAXEL();

    void init() override;
    void start() override;
    void stop() override;
    void exitFun(const Value&) override;

private:
    void askLogin() override;
    void heard(const String& code, const String& level) override;
};
