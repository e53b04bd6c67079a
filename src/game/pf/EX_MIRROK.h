#pragma once

#include "game/pf/SdkChannel.h"

// The game never waits for a login of this channel. Purchases and role data carry the code of the last one.
class EX_MIRROK final : public SdkChannel {
public:
    static constexpr const char* NOTIFY_URL = "/qzmk_notify/";

    EX_MIRROK();

    void init() override;
    void start() override;
    void stop() override;
    void exit() override;
    void setData(const Value& role) override;

private:
    void askLogin() override;
    void pay(const Value& list) override;
    void heard(const String& code, const String& level) override;
    void loginReported(const Value& notice);

    String m_code;
};
