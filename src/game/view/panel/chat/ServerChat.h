/*
 * Ties each chat request to its ACTION code and passes action and data on unchanged; the history
 * goes through ask, the three kinds of message through sendMessage.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerChat final : public ServerBase {
public:
    void get_init_chat(const String& action, const Value& data) { ask(ACTION_0104, action, data); }
    void send_allZone_chat(const String& action, const Value& data)
    {
        sendMessage(ACTION_0107, action, data);
    }
    void send_world_chat(const String& action, const Value& data) { sendMessage(ACTION_0105, action, data); }
    void send_private_chat(const String& action, const Value& data)
    {
        sendMessage(ACTION_0106, action, data);
    }
};
