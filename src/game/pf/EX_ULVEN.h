#pragma once

#include "game/pf/SdkChannel.h"

// The game loads while this channel logs in. Its service is asked about the user whenever it resumes.
class EX_ULVEN final : public SdkChannel {
public:
    static constexpr const char* NOTIFY_URL = "/qzulven_notify/";

    EX_ULVEN();

    void init() override;
    void start() override;
    void stop() override;

private:
    void pay(const Value& list) override;
    void heard(const String& code, const String& level) override;
    void loginReported(const String& text);

    String mID, mToken; // Of the last login, and only read there.
};
