#pragma once

#include "game/base/CommandBase.h"

// Asks for the zones in which the player has roles, and follows the selection of a row.
class CommandServiceList final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void changeZones(const Value& data);
};
