/*
 * Takes requests in through viewMessage and hands each reply from serverMessage to one private
 * handler.
 */
#pragma once

#include "game/base/CommandBase.h"

// The requests of the three-card draw, and what their replies change.
class CommandBingo final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    // Called by events that init subscribes to, not by the server.
    void redrawAsked(const Value& data);
    void paid(const Value& data);
    void cardTurns(const Value& data);

    void informed(const Value& data);
    void ranked(const Value& data);
    void played(const Value& data);
    // Gets the whole reply, as collected does, because both pass it on.
    void redrawn(const Value& reply);
    void collected(const Value& reply);
};
