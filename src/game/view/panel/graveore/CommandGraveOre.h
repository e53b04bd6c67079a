#pragma once

#include "game/base/CommandBase.h"

// Talks to the server for the tomb screen and for the dialogs over it, which reach it on the bus.
class CommandGraveOre final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewDispatch(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    void askRobberies(const Value&);
    void search(const Value&);
    void endMine(const Value& data);
    void askReports(const Value&);
};
