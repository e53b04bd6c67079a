#pragma once

#include "game/pf/SdkChannel.h"

// The game waits for the login of this channel. Its service answers the back key.
class EX_RAVESH final : public SdkChannel {
public:
    static constexpr const char* NOTIFY_URL = "/qzrv_notify/";

    EX_RAVESH();

    void init() override;
    void exitFun(const Value& texts) override;

private:
    void heard(const String& code, const String& level) override;
};
