/*
 * Hands action and data unchanged to sendMessage() under ACTION_0046.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerModifyBorder final : public ServerBase {
public:
    void send_border(const String& action, const Value& data) { sendMessage(ACTION_0046, action, data); }
};
