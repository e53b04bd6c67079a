#pragma once

#include "game/base/CommandBase.h"

// Has the role created on "create_name", and enters the game with it.
class CommandSelectName final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void create(const Value& data);
};
