#pragma once

#include "game/base/Component.h"
#include "game/base/ServerBase.h"

#include <vector>

class NetConnect;

// Wires each view to its command and server sender, and owns the one request channel.
class CommandManager {
public:
    static CommandManager& instance();

    // A view that is wired already keeps its command.
    template <class Command, class Server = void> Ref<Command> regsiter(Component& view)
    {
        if (CommandBase* known = find(view))
            return Ref<Command>(static_cast<Command*>(known));
        Ref<ServerBase> server;
        if constexpr (!std::is_void_v<Server>)
            server = make<Server>();
        auto command = make<Command>(view, server);
        wire(view, command, server);
        return command;
    }
    void unregister(Component& view);

    void registerServer(const String& address, const String& service);
    void unregisterServer();
    NetConnect* channel() const { return m_channel.get(); }

private:
    CommandBase* find(const Component& view) const;
    void wire(Component& view, const Ref<CommandBase>& command, const Ref<ServerBase>& server);

    struct Entry {
        Weak<Container> view;
        Ref<CommandBase> command;
        Ref<ServerBase> server;
    };
    std::vector<Entry> m_entries;
    Ref<NetConnect> m_channel;
};
