#pragma once

#include "game/pf/SdkChannel.h"

// The game waits for the login of this channel. Its service does not tell whether a purchase was paid.
class EX_FENTRILO final : public SdkChannel {
public:
    EX_FENTRILO();

    void init() override;

private:
    void heard(const String& code, const String& level) override;
};
