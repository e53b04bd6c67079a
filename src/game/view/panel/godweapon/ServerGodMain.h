#pragma once

#include "game/base/ServerBase.h"

class ServerGodMain final : public ServerBase {
public:
    void send_god_buy(const String& action, const Value& data) { sendMessage("user.god_buy", action, data); }
    void send_god_up(const String& action, const Value& data) { sendMessage("user.god_up", action, data); }
    void send_god_recast(const String& action, const Value& data)
    {
        sendMessage("user.god_recast", action, data);
    }
    void send_godTask_info(const String& action, const Value& data)
    {
        sendMessage("user.god_task_info", action, data);
    }
};
