/*
 * Sends the mail requests under their message codes; the list goes through ask, claiming and
 * reading through sendMessage.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerMail final : public ServerBase {
public:
    void send_Mail(const String& action, const Value& data) { ask(ACTION_0008, action, data); }
    void send_MailGift(const String& action, const Value& data) { sendMessage(ACTION_0009, action, data); }
    void send_ReadMail(const String& action, const Value& data) { sendMessage(ACTION_0014, action, data); }
};
