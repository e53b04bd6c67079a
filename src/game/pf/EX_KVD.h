#pragma once

#include "game/pf/SdkChannel.h"

// The game loads while this channel logs in. The back key logs out, and that ends the program.
class EX_KVD final : public SdkChannel {
public:
    static constexpr const char* kServer = "kvdmobile_s1"; // All zones are one server to the channel.

    EX_KVD();

    void init() override;
    void exitFun(const Value& texts) override;
    void setData(const Value& role) override;

private:
    void heard(const String& code, const String& level) override;
};
