/*
 * Passes an action and its data to the server under ACTION_0053.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerBag final : public ServerBase {
public:
    void send_UseExp(const String& action, const Value& data) { sendMessage(ACTION_0053, action, data); }
};
