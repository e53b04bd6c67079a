/*
 * Passes an action's name and data to the server as ACTION_0118.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerGodTask final : public ServerBase {
public:
    void send_godTask_done(const String& action, const Value& data)
    {
        sendMessage(ACTION_0118, action, data);
    }
};
