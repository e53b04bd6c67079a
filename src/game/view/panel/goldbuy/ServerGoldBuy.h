#pragma once

#include "game/base/ServerBase.h"

class ServerGoldBuy final : public ServerBase {
public:
    void send_buyGold(const String& action, const Value& data) { sendMessage("user.gold_buy", action, data); }
    void send_getReward(const String& action, const Value& data)
    {
        sendMessage("user.gold_buy_reward", action, data);
    }
};
