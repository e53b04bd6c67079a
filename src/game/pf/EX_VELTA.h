#pragma once

#include "game/pf/SdkChannel.h"

// The game loads while this channel logs in. Accounts can be switched in its user centre.
class EX_VELTA final : public SdkChannel {
public:
    EX_VELTA();

    void init() override;
    void exit() override;

private:
    void heard(const String& code, const String& level) override;
};
