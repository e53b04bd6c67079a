#pragma once

#include "game/base/CommandBase.h"

// Selects slots, sends what the slot's detail asks for, and applies the replies.
class CommandDragon final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void selectSlot(const Value& slot);
    void unlock(const Value& params);
    void feed(const Value& params);
    void levelUp(const Value& params);
};
