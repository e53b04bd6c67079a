#pragma once

#include "game/pf/SdkChannel.h"

// The game loads while this channel logs in. Its service does not tell whether a purchase was paid.
class EX_TBN final : public SdkChannel {
public:
    EX_TBN();

    void init() override;
    void exit() override;

private:
    void heard(const String& code, const String& level) override;
};
