#pragma once

#include "game/base/CommandBase.h"

// Gets the player's account from the server and remembers it; entering the game is the login screen's.
class CommandLogin final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void fillIn(); // With the account used last.
    void login();
    Value account() const; // As it stands in the fields.
    static void remember(const Value& account);
    static void finish(int text); // Closes the panel, then says so.
};
