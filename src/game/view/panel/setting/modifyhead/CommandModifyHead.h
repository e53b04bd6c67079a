#pragma once

#include "game/base/CommandBase.h"

// Has the one of the portraits stored that the player taps.
class CommandModifyHead final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void chosen(const Value& data);
};
