/*
 * Links daily quest events to server requests and replies to the list: claim() and fetch() only
 * rename an event into an action, and both go through viewMessage().
 */
#pragma once

#include "game/base/CommandBase.h"

// Fetches and claims daily quests.
class CommandEverydayTask final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void claim(const Value& data) { viewMessage("get_award", data); }
    void fetch(const Value&) { viewMessage("get_new_info", Value::record()); }
    void list();
    void claimed(const String& kind, const Value& delta);
    void removeRow(const String& kind);
};
