#pragma once

#include "game/base/CommandBase.h"

// Exchanges coins for gold, and claims the boxes of the day's count.
class CommandGoldBuy final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    void exchanged(const Value& reply);
    void claimed(const Value& reply);
};
