#pragma once

#include "game/base/CommandBase.h"

// Sends what the tabs of the artifact hall ask for, applies the replies and tells the tabs on the bus.
class CommandGodMain final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    void summon(const Value&);
    void raiseStar(const Value& data);
    void recast(const Value& data);
    void summoned(const Value& data);
};
