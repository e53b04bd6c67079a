/*
 * Sends the shop's requests, for its stock and for a refresh, each under its own action code.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerShop final : public ServerBase {
public:
    void send_info(const String& action, const Value& data) { ask(ACTION_0027, action, data); }
    void send_refresh(const String& action, const Value& data) { sendMessage(ACTION_0029, action, data); }
};
