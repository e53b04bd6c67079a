/*
 * Sends the task messages: send_task_info goes through ask, send_task_done through sendMessage,
 * each with its own action constant.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerTask final : public ServerBase {
public:
    void send_task_info(const String& action, const Value& data) { ask(ACTION_0031, action, data); }
    void send_task_done(const String& action, const Value& data) { sendMessage(ACTION_0030, action, data); }
};
