/*
 * Sends the PVP requests, each method tying one fixed action number to the caller's action name
 * and data.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerPVP final : public ServerBase {
public:
    void send_Refersh(const String& action, const Value& data) { ask(ACTION_0057, action, data); }
    void send_Rank(const String& action, const Value& data) { ask(ACTION_0060, action, data); }
    void send_Record(const String& action, const Value& data) { ask(ACTION_0068, action, data); }
    /* Goes out through sendMessage, as does the next, not through ask. */
    void send_BuyCount(const String& action, const Value& data) { sendMessage(ACTION_0066, action, data); }
    void send_ResetTime(const String& action, const Value& data) { sendMessage(ACTION_0067, action, data); }
};
