#pragma once

#include "game/base/CommandBase.h"

// Fills the calendar, and decides what a tap on today's cell does.
class CommandSign final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    enum class Blanks : uint8_t { Added, None };
    bool showDays(Blanks blanks); // False without a calendar, or a month to show in it.
    void checkIn(const Value& day);
    void describe(const Value&);
};
