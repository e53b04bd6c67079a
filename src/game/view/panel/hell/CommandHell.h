/*
 * Declares the command behind the tower's entrance. Its action names travel with each request and
 * come back with the reply, which is how serverMessage tells INIT from a reset.
 */
#pragma once

#include "game/base/CommandBase.h"

// Fetches and resets the run, and opens the tower.
class CommandHell final : public CommandBase {
public:
    static constexpr const char *INIT = "INIT", *RESET = "RESET", *SHOW_HELLSCENE = "SHOW_HELLSCENE";

    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void walkIn(const Value& = {});
    void jump(const Value&);
};
