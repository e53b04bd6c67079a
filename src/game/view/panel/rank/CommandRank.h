#pragma once

#include "game/base/CommandBase.h"

// Fetches a ranking for its pop-up.
class CommandRank final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
};
