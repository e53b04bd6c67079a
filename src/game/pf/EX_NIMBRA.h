#pragma once

#include "game/pf/SdkChannel.h"

// Its service needs no start, and wants the login again with each purchase.
class EX_NIMBRA final : public SdkChannel {
public:
    static constexpr const char* NOTIFY_URL = "/qznimbra_notify/";

    EX_NIMBRA();

    void init() override;
    void login(Callback<void()> fun = {}) override;
    void exit() override;

private:
    void pay(const Value& list) override;
    void heard(const String& code, const String& level) override;
    void loginReported(const Value& user);

    String m_userId, m_token; // Of the last login.
};
