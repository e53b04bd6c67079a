#pragma once

#include "game/base/CommandBase.h"

// Leads on from the buttons of the player's card, and keeps the card current.
class CommandSetting final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;

private:
    void showInfo(const Value& = {});
};
