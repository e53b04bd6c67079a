/*
 * Forwards the four barrage requests, each under its own message constant, with the login
 * channel's fetch and save kept apart from the others. Action and data are passed to sendMessage
 * unchanged.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerBarrage final : public ServerBase {
public:
    void get_barrage_msg(const String& action, const Value& data) { sendMessage(ACTION_0110, action, data); }
    void save_barrage_msg(const String& action, const Value& data) { sendMessage(ACTION_0111, action, data); }
    void get_login_barrage_msg(const String& action, const Value& data)
    {
        sendMessage(ACTION_0112, action, data);
    }
    void save_login_barrage_msg(const String& action, const Value& data)
    {
        sendMessage(ACTION_0113, action, data);
    }
};
