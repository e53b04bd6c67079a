#pragma once

#include "game/base/CommandBase.h"

// Has the one of the borders stored that the player taps.
class CommandModifyBorder final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void chosen(const Value& data);
};
