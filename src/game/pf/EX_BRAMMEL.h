#pragma once

#include "game/pf/SdkChannel.h"

// The game loads while this channel logs in. Its floating menu switches accounts, or ends the program.
class EX_BRAMMEL final : public SdkChannel {
public:
    EX_BRAMMEL();

    void init() override;
    void start() override;
    void stop() override;
    void exit() override;

private:
    void heard(const String& code, const String& level) override;
    static bool isReadable(const Value& notice);
    void loginReported(const Value& notice);
};
