#pragma once

#include "game/base/ServerBase.h"

class ServerBingo final : public ServerBase {
public:
    void send_get_info(const String& action, const Value& data)
    {
        ask("user.universe_info", action, data);
    }
    void send_get_rank(const String& action, const Value& data)
    {
        ask("user.universe_rank", action, data);
    }
    void send_get_use(const String& action, const Value& data)
    {
        sendMessage("user.universe_use", action, data);
    }
    void send_get_useone(const String& action, const Value& data)
    {
        sendMessage("user.universe_use_one", action, data);
    }
    void send_get_reward(const String& action, const Value& data)
    {
        sendMessage("user.universe_reward", action, data);
    }
};
