/*
 * Keeps an entry for each wired view, tying it to its command and optional server sender, and owns
 * the request channel that senders are given. Wiring hands over the channel of that moment, so
 * registerServer must run before views that send are wired.
 */
#include "game/manager/CommandManager.h"

#include "game/base/CommandBase.h"
#include "game/base/NetConnect.h"

CommandManager& CommandManager::instance()
{
    static CommandManager manager;
    return manager;
}

CommandBase* CommandManager::find(const Component& view) const
{
    for (const Entry& entry : m_entries)
        if (entry.view.get() == &view)
            return entry.command.get();
    return nullptr;
}

void CommandManager::wire(Component& view, const Ref<CommandBase>& command, const Ref<ServerBase>& server)
{
    command->init(); // Registers listeners and reads models; it cannot send yet.
    view.setCommand(command);
    if (server) {
        server->setCommand(command);
        server->setServer(m_channel);
    }
    m_entries.push_back({ &view, command, server });
}

void CommandManager::unregister(Component& view)
{
    const auto place = std::find_if(
        m_entries.begin(), m_entries.end(), [&](const Entry& entry) { return entry.view.get() == &view; });
    if (place == m_entries.end())
        return;
    const Entry entry = std::move(*place);
    // The entry leaves the list before clear runs; the local one keeps the command alive
    // meanwhile.
    m_entries.erase(place);
    entry.command->clear();
}

void CommandManager::registerServer(const String& address, const String& service)
{
    unregisterServer(); // The game may start again in the same run.
    m_channel = make<NetConnect>();
    m_channel->connect(address, service);
}

void CommandManager::unregisterServer()
{
    // The pointer stays, so channel() still returns the cleared channel.
    if (m_channel)
        m_channel->clear();
}
