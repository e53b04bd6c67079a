#pragma once

#include "game/pf/SdkChannel.h"

// Its service needs no start. Whatever it reports that is no payment is about the login.
class EX_MORVANE final : public SdkChannel {
public:
    EX_MORVANE();

    void init() override;

private:
    void askLogin() override;
    void pay(const Value& list) override;
    void heard(const String& code, const String& level) override;
};
