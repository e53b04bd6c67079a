#pragma once

#include "game/pf/SdkChannel.h"
#include "platform/value/Scope.h"

// One service logs in and another one pays. Each purchase begins with a signed order at the channel's server.
class EX_ZOLVE final : public SdkChannel {
public:
    static constexpr const char* NOTIFY_URL = "/qzzolve_notify/";

    EX_ZOLVE();

    void init() override;
    void exit() override;

private:
    void askLogin() override;
    void heard(const String& code, const String& level) override;
    void pay(const Value& list) override;
    Value signedOrder() const;
    void orderPlaced(const String& text);
    void paymentReported(Event& event);

    Ref<HostService> m_payment;
    Value m_order; // The list of the open purchase.
    Scope m_retry; // Of a start that has failed.
};
