/*
 * Gives commands empty default handlers, so a subclass overrides only what it needs, and lets go
 * of their references.
 */
#include "game/base/CommandBase.h"

#include "game/base/Component.h"
#include "game/base/ServerBase.h"

CommandBase::CommandBase(Component& view, Ref<ServerBase> server)
    : m_view(&view)
    , m_server(std::move(server))
{
}

// Defined here, where ServerBase is complete; the header only declares it.
CommandBase::~CommandBase() = default;

void CommandBase::viewMessage(const String&, const Value&) { }

void CommandBase::serverMessage(const String&, const Value&) { }

void CommandBase::serverFailed(const String&, const Value&) { }

void CommandBase::clear()
{
    m_listeners.clear();
    m_server = nullptr;
    m_view = nullptr;
}
