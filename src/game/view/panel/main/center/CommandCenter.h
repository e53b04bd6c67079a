#pragma once

#include "game/base/CommandBase.h"

// Says which buildings the city has and whether the thief is there, and keeps the player's figure current.
class CommandCenter final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;

private:
    void showBuildings();
    void showBuilding(int id, bool isVisible);
    void checkThief();

    void portraitChanged(const Value& data);
    void nameChanged(const Value& data);
    void levelRose(const Value& data);
    void merchantsChanged(const Value& data);
};
