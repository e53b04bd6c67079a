#pragma once

#include "game/base/CommandBase.h"

// Sends one attempt to raise a relic. The server decides whether it brings a level or only luck.
class CommandHorcruxLevelup final : public CommandBase {
public:
    static constexpr const char* HORCRUX_LEVEL_UP = "HORCRUX_LEVEL_UP";

    using CommandBase::CommandBase;

    void clear() override;
    void viewMessage(const String& action, const Value& row) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;
};
