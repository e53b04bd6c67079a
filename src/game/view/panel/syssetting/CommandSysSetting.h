#pragma once

#include "game/base/CommandBase.h"

// Works the switches of the settings. Their owners keep and store them.
class CommandSysSetting final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void viewMessage(const String& action, const Value& data) override;
};
