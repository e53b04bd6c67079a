/*
 * Declares the handler between the chat panel and its server calls. PanelChat asks for the history
 * with GET_INIT_CHAT and sends with one of the other three names, one for each channel it can
 * write to. Replies and failures arrive through separate overrides.
 */
#pragma once

#include "game/base/CommandBase.h"

class Event;

// Loads the chat's history and sends the player's messages; these come back over the chat's own line.
class CommandChat final : public CommandBase {
public:
    static constexpr const char* GET_INIT_CHAT = "GET_INIT_CHAT";
    static constexpr const char* SEND_ALLZONE_CHAT_EVENT = "SEND_ALLZONE_CHAT_EVENT";
    static constexpr const char* SEND_ZONE_CHAT_EVENT = "SEND_ZONE_CHAT_EVENT";
    static constexpr const char* SEND_PRIVATE_CHAT_EVENT = "SEND_PRIVATE_CHAT_EVENT";

    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    void historyCame(const Value& record);
    void sent(const Value& data);
    void rowsAdded(const Value& data);
    void lineLost(Event&);
};
