#pragma once

#include "game/pf/SdkChannel.h"
#include "platform/value/Scope.h"

// The game waits for the login of this channel, whose service may end it at any time.
class EX_DESKARO final : public SdkChannel {
public:
    EX_DESKARO();

    void init() override;
    void start() override;
    void stop() override;

private:
    void pause();
    void pay(const Value& list) override;
    void heard(const String& code, const String& level) override;

    bool m_isChanging = false; // The next login is that of another account.
    Scope m_pauses;
};
