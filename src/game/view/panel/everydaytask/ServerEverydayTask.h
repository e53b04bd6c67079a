/*
 * Sends the daily quest requests: the list goes through ask(), a claim through sendMessage().
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerEverydayTask final : public ServerBase {
public:
    void send_everyday_task_info(const String& action, const Value& data) { ask(ACTION_0033, action, data); }
    void send_everyday_task_done(const String& action, const Value& data)
    {
        sendMessage(ACTION_0032, action, data);
    }
};
