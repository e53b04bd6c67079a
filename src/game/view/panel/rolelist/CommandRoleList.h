#pragma once

#include "game/base/CommandBase.h"
#include "game/view/panel/roleinfo/RoleParts.h"

// Cuts the heroes into the rows of their list, and recruits.
class CommandRoleList final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;

    // Each row is a list of up to two {hero, index}; an empty one is the separator. Also sets what the hero
    // screen's arrows walk through.
    static Value buildRows();

private:
    void ROLE_UNLOCKAVATAR(const Value& data);
    void ROLE_UPDAELIST(const Value& data);
};
