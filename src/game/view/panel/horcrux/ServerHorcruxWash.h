/*
 * Sends the wash panel's four requests, the two kinds of roll and the two answers to one, each
 * under its own message constant with action and data passed on unchanged.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerHorcruxWash final : public ServerBase {
public:
    void horcrux_wash(const String& action, const Value& data) { sendMessage(ACTION_0121, action, data); }
    void horcrux_wash_vip(const String& action, const Value& data) { sendMessage(ACTION_0122, action, data); }
    void horcrux_wash_disagree(const String& action, const Value& data)
    {
        sendMessage(ACTION_0123, action, data);
    }
    void horcrux_wash_agree(const String& action, const Value& data)
    {
        sendMessage(ACTION_0124, action, data);
    }
};
