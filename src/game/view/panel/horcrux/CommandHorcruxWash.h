/*
 * Declares the wash command, whose four action strings select both the server call and what
 * follows its reply.
 */
#pragma once

#include "game/base/CommandBase.h"

class Animatable;

// Has a relic's extra bonuses rolled, and keeps or rejects the roll.
class CommandHorcruxWash final : public CommandBase {
public:
    static constexpr const char* HORCRUX_WASH = "HORCRUX_WASH";
    static constexpr const char* HORCRUX_WASH_VIP = "HORCRUX_WASH_VIP";
    static constexpr const char* HORCRUX_WASH_AGREE = "HORCRUX_WASH_AGREE";
    static constexpr const char* HORCRUX_WASH_DISAGREE = "HORCRUX_WASH_DISAGREE";

    using CommandBase::CommandBase;

    void clear() override;
    void viewMessage(const String& action, const Value& row) override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void saveShown();

    // The pending end of the save effect, kept so that clear() or a newer save can cancel it.
    Ref<Animatable> m_saveEnd;
};
