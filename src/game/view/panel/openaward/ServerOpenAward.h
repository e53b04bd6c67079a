/*
 * Passes an action and its data to the server under the message code ACTION_0006.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerOpenAward final : public ServerBase {
public:
    void send_wager(const String& action, const Value& data) { sendMessage(ACTION_0006, action, data); }
};
