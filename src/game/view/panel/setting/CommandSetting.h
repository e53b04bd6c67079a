#pragma once

#include "game/base/CommandBase.h"
#include "game/manager/BusListeners.h"

// Leads on from the buttons of the player's card, and keeps the card current.
class CommandSetting final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void viewMessage(const String& action, const Value& data) override;

private:
    void showInfo(const Value& = {});

    BusListeners m_listeners;
};
