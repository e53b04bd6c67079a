/*
 * Sends the entrance's two requests with empty records; the action passed in lets CommandHell
 * recognise the reply.
 */
#pragma once

#include "game/base/ServerBase.h"

// The requests of the tower's entrance.
class ServerHell final : public ServerBase {
public:
    void send_HellInitData(const String& action) { ask(ACTION_0098, action, Value::record()); }
    void send_HellReset(const String& action) { sendMessage(ACTION_0097, action, Value::record()); }
};
