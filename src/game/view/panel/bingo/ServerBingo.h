/*
 * Sends the requests of the draw, each under its own action code. Info and ranking are queried
 * through ask, while playing, redrawing a card and collecting go through sendMessage.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerBingo final : public ServerBase {
public:
    void send_get_info(const String& action, const Value& data) { ask(ACTION_0080, action, data); }
    void send_get_rank(const String& action, const Value& data) { ask(ACTION_0081, action, data); }
    void send_get_use(const String& action, const Value& data) { sendMessage(ACTION_0082, action, data); }
    void send_get_useone(const String& action, const Value& data) { sendMessage(ACTION_0083, action, data); }
    void send_get_reward(const String& action, const Value& data) { sendMessage(ACTION_0084, action, data); }
};
