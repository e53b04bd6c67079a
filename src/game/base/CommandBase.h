#pragma once

#include "game/manager/BusListeners.h"

class Component;
class Container;
class ServerBase;

// A feature's logic. Views hand it actions, its server sender hands it replies; it may outlive its view, as
// replies that are under way still reach it.
class CommandBase : public Object {
public:
    CommandBase(Component& view, Ref<ServerBase> server);
    ~CommandBase() override;

    virtual void viewDispatch(const String& action, const Value& data) { viewMessage(action, data); }
    // The data is the whole reply record.
    virtual void serverDispatch(const String& action, const Value& data) { serverMessage(action, data); }
    virtual void viewMessage(const String& action, const Value& data);
    virtual void serverMessage(const String& action, const Value& data);
    // A request ended for good without success: refused, timed out in the background, or dropped by a logout.
    // Whoever locked a screen or held a tutorial step releases it here. The params are those of the request.
    virtual void serverFailed(const String& action, const Value& params);

    // Runs right after the construction; commands add their bus listeners here.
    virtual void init() { }
    // Takes the bus listeners off. May run twice.
    virtual void clear();

protected:
    // Null once the view has gone or the command was cleared.
    template <class View = Component> Ref<View> view() const { return refCast<View>(m_view.lock()); }
    template <class Server = ServerBase> Server* server() const
    {
        return static_cast<Server*>(m_server.get());
    }

    BusListeners m_listeners;

private:
    Weak<Container> m_view;
    Ref<ServerBase> m_server;
};
