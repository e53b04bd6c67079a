#pragma once

#include "game/base/CommandBase.h"

// Sends a roll, and has the board show how it fell.
class CommandChess final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void clear() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
};
