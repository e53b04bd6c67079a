/*
 * Sends the given action and data under one message code.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerChess final : public ServerBase {
public:
    void send_chess(const String& action, const Value& data) { sendMessage(ACTION_0089, action, data); }
};
