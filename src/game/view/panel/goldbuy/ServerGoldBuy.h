/*
 * Sends the exchange and the box claim to the server, each under its own action code.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerGoldBuy final : public ServerBase {
public:
    void send_buyGold(const String& action, const Value& data) { sendMessage(ACTION_0056, action, data); }
    void send_getReward(const String& action, const Value& data) { sendMessage(ACTION_0086, action, data); }
};
