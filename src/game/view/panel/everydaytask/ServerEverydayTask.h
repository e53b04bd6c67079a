#pragma once

#include "game/base/ServerBase.h"

class ServerEverydayTask final : public ServerBase {
public:
    void send_everyday_task_info(const String& action, const Value& data)
    {
        ask(String(ACTION_0033), action, data);
    }
    void send_everyday_task_done(const String& action, const Value& data)
    {
        sendMessage(String(ACTION_0032), action, data);
    }
};
