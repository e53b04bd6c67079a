/*
 * Sends the hero list's requests as ACTION_0018, passing action and data unchanged.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerRoleList final : public ServerBase {
public:
    void send_UnlockAvatar(const String& action, const Value& data)
    {
        sendMessage(ACTION_0018, action, data);
    }
};
