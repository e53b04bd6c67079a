/*
 * Sends the activity requests, pairing each with its numbered server action and passing the
 * action's name and data on unchanged. Claims go out through sendMessage, while the cost info and
 * the rank list go through ask.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerActivity final : public ServerBase {
public:
    void send_spend_gift(const String& action, const Value& data) { sendMessage(ACTION_0090, action, data); }
    void send_amass_login_gift(const String& action, const Value& data)
    {
        sendMessage(ACTION_0092, action, data);
    }
    void send_amass_buy_gift(const String& action, const Value& data)
    {
        sendMessage(ACTION_0093, action, data);
    }
    void send_amass_cost_info(const String& action, const Value& data) { ask(ACTION_0094, action, data); }
    void send_get_rank(const String& action, const Value& data) { ask(ACTION_0095, action, data); }
    void send_getRankReward(const String& action, const Value& data)
    {
        sendMessage(ACTION_0119, action, data);
    }
};
