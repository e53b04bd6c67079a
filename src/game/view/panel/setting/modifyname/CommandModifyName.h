#pragma once

#include "game/base/CommandBase.h"

// Checks a new name, asks whether the player means it, and has it changed.
class CommandModifyName final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void send(const String& name);
};
