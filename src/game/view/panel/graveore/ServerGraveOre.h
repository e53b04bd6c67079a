#pragma once

#include "game/base/ServerBase.h"

// The requests of the tomb's screens. The start of a mine and the battles go through the central command.
class ServerGraveOre final : public ServerBase {
public:
    void send_grave_info(const String& action, const Value& data) { ask(ACTION_0131, action, data); }
    void send_grave_search(const String& action, const Value& data)
    {
        sendMessage(ACTION_0127, action, data);
    }
    void send_grave_hang_over(const String& action, const Value& data)
    {
        sendMessage(ACTION_0126, action, data);
    }
    void send_grave_battleInfo(const String& action, const Value& data) { ask(ACTION_0128, action, data); }
};
