#pragma once

#include "game/base/CommandBase.h"

// Claims a step of an artifact's quest.
class CommandGodTask final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void claim(const Value& data);
};
