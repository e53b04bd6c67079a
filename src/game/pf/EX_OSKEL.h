#pragma once

#include "game/pf/SdkChannel.h"

// The game waits for the login of this channel. Its service tells most things under one code.
class EX_OSKEL final : public SdkChannel {
public:
    EX_OSKEL();

    void init() override;

private:
    void askLogin() override;
    void heard(const String& code, const String& level) override;
};
