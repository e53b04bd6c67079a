#pragma once

#include "game/pf/SdkChannel.h"

// The game waits for the login of this channel, which is a token; the game server knows whose.
class EX_PELLAN final : public SdkChannel {
public:
    static constexpr const char* NOTIFY_URL = "/pellan_notify/";

    EX_PELLAN();

    void init() override;

private:
    void askLogin() override;
    void pay(const Value& list) override;
    void heard(const String& code, const String& level) override;
    void loginReported(const Value& notice);
};
