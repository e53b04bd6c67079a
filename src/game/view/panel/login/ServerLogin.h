/*
 * Gives each login request its own message code and passes the action and data on to sendMessage
 * unchanged.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerLogin final : public ServerBase {
public:
    void send_LLogin(const String& action, const Value& data) { sendMessage(ACTION_0004, action, data); }
    void send_Register(const String& action, const Value& data) { sendMessage(ACTION_0003, action, data); }
    void send_NoName(const String& action, const Value& data) { sendMessage(ACTION_0052, action, data); }
};
