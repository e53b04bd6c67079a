/*
 * Hands action and data unchanged to sendMessage() under ACTION_0047.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerModifyHead final : public ServerBase {
public:
    void send_head(const String& action, const Value& data) { sendMessage(ACTION_0047, action, data); }
};
