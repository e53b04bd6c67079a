#pragma once

#include "platform/value/Value.h"

class CommandBase;
class ModelGame;
class ModelUser;
class NetConnect;

// Base of the features' server senders: a sender only adds one-line operations that call sendMessage with a fixed
// method name.
class ServerBase : public Object {
public:
    ServerBase();
    ~ServerBase() override;

    // Set by CommandManager. The sender keeps its command, so that replies reach it after its view has gone.
    CommandBase* command() const { return m_command.get(); }
    void setCommand(Ref<CommandBase> command);
    NetConnect* server() const { return m_server.get(); }
    void setServer(Ref<NetConnect> server);

    // Writes the action tag into the caller's record; the server echoes it and so routes the reply.
    void sendMessage(const String& method, const String& action, const Value& data);
    void receiveMessage(const Value& reply);
    // The call with this envelope ended for good without success.
    void failMessage(const Value& envelope);

private:
    ModelGame* m_modelGame;
    ModelUser* m_modelUser;
    Ref<CommandBase> m_command;
    Ref<NetConnect> m_server;
};
