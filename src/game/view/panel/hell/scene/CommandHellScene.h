#pragma once

#include "game/base/CommandBase.h"

// Sends the scene's steps and the player's picks. What a reply brings is the player's at once, whether or not
// the scene stays open to show it.
class CommandHellScene final : public CommandBase {
public:
    // Steps, each with {pos}: the map of the next room
    static constexpr const char* INIT_CHANG_STAGE = "INIT_CHANG_STAGE";
    static constexpr const char* CHANG_STAGE = "CHANG_STAGE";
    static constexpr const char* CHANG_EVENT = "CHANG_EVENT";
    static constexpr const char* JUMP_EVENT = "JUMP_EVENT";

    static constexpr const char* ACTION_EVENT = "ACTION_EVENT";

    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    void picked(const Value& pick);
    void stepped(const String& action, const Value& reply);
    void jumped(const Value& data);
    void acted(const Value& data);
};
