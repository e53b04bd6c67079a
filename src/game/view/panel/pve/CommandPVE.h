#pragma once

#include "game/base/CommandBase.h"

// Switches the world map between the normal and the elite campaign: "init" and "change_tab", both {index}.
class CommandPVE final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void viewMessage(const String& action, const Value& data) override;
};
