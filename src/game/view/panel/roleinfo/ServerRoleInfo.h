/*
 * Sends the requests of the hero screen. The methods pass action and data on unchanged and differ
 * only in the message code they send them under, so the caller must choose the method that fits
 * the shape of its data.
 */
#pragma once

#include "game/base/ServerBase.h"

class ServerRoleInfo final : public ServerBase {
public:
    void send_StarUp(const String& action, const Value& data) { sendMessage(ACTION_0022, action, data); }
    void send_RankUp(const String& action, const Value& data) { sendMessage(ACTION_0024, action, data); }
    void send_EquipUp(const String& action, const Value& data) { sendMessage(ACTION_0023, action, data); }
    void send_EquipUpAll(const String& action, const Value& data) { sendMessage(ACTION_0010, action, data); }
    void send_SkillUse(const String& action, const Value& data) { sendMessage(ACTION_0021, action, data); }
    void send_SkillBuy(const String& action, const Value& data) { sendMessage(ACTION_0020, action, data); }
    void send_ExpUse(const String& action, const Value& data) { sendMessage(ACTION_0053, action, data); }
};
