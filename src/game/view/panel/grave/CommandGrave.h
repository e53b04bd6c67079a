#pragma once

#include "game/base/CommandBase.h"

// On "init" gives the list its dungeons, first those that can be entered soonest.
class CommandGrave final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
};
