/*
 * Sends exchange requests to the server as ACTION_0048, with the caller's action and data.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerExchange final : public ServerBase {
public:
    void sendExchange(const String& action, const Value& data) { sendMessage(ACTION_0048, action, data); }
};
