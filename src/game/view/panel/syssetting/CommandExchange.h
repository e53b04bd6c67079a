#pragma once

#include "game/base/CommandBase.h"

// Redeems a gift code and shows what it has brought.
class CommandExchange final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
};
