#pragma once

#include "game/base/CommandBase.h"
#include "game/manager/BusListeners.h"

// Claims a step of an artifact's quest.
class CommandGodTask final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void serverMessage(const String& action, const Value& reply) override;

private:
    void claim(const Value& data);

    BusListeners m_listeners;
};
