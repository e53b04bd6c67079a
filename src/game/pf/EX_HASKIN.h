#pragma once

#include "game/pf/SdkChannel.h"

// The game loads while this channel logs in; a login is a bare token. Its service asks before quitting.
class EX_HASKIN final : public SdkChannel {
public:
    static constexpr const char* NOTIFY_URL = "/qzhaskin_notify/";

    EX_HASKIN();

    void init() override;
    void exitFun(const Value& texts) override;

private:
    void askLogin() override;
    void pay(const Value& list) override;
    void heard(const String& code, const String& level) override;
};
