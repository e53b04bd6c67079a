/*
 * Sends the normal and the VIP check-in as separate requests, passing action and data through
 * unchanged.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerSign final : public ServerBase {
public:
    void send_check_in(const String& action, const Value& data) { sendMessage(ACTION_0011, action, data); }
    void send_check_in_vip(const String& action, const Value& data)
    {
        sendMessage(ACTION_0012, action, data);
    }
};
