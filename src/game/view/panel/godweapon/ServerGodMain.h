/*
 * Sends the requests of the artifact hall, each under its own action code; the action name goes
 * along, and serverMessage tells the replies apart by it.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerGodMain final : public ServerBase {
public:
    void send_god_buy(const String& action, const Value& data) { sendMessage(ACTION_0114, action, data); }
    void send_god_up(const String& action, const Value& data) { sendMessage(ACTION_0115, action, data); }
    void send_god_recast(const String& action, const Value& data) { sendMessage(ACTION_0116, action, data); }
    void send_godTask_info(const String& action, const Value& data) { ask(ACTION_0117, action, data); }
};
