/*
 * Gives each step through the tower its own sender, which passes the action and data on unchanged
 * and differs from its neighbours only in the message code it uses.
 */
#pragma once

#include "game/base/ServerBase.h"

// The steps through the tower.
class ServerHellScene final : public ServerBase {
public:
    void send_ChangeStage(const String& action, const Value& data) { sendMessage(ACTION_0101, action, data); }
    void send_ChangeEvent(const String& action, const Value& data) { sendMessage(ACTION_0100, action, data); }
    void send_HellJump(const String& action, const Value& data) { sendMessage(ACTION_0096, action, data); }
    void send_HellActionEvent(const String& action, const Value& data)
    {
        sendMessage(ACTION_0099, action, data);
    }
};
