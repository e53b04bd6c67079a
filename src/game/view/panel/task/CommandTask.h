/*
 * Requests leave through viewMessage(), and the replies come back to serverMessage() or
 * serverFailed(), which refresh the open pop-up.
 */
#pragma once

#include "game/base/CommandBase.h"

class PanelTask;

// Fetches and claims main quests, and switches the pop-up's tabs.
class CommandTask final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    void claim(const Value& data) { viewMessage("task_done", data); }
    void changeTab(int tab);
    void list();
    // Takes the kind echoed by the reply and the changes to the user's data.
    void claimed(const Value& kind, const Value& delta);
    void updateLevelRows(PanelTask& panel);
    void updateRows(PanelTask& panel, const Value& claimedKind);
};
