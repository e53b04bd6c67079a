#pragma once

#include "GameTest.h"

#include "game/base/CommandBase.h"
#include "game/manager/CommandManager.h"
#include "game/manager/ViewManager.h"
#include "standin/Standin.h"

// A ready game with a stand-in server of its own, to which its request channel is connected.
class ServerTest : public GameTest {
protected:
    ServerTest()
    {
        game.onLine = true;
        game.isResend = 20;
        connect();
    }
    ~ServerTest() override
    {
        CommandManager::instance().unregisterServer();
        ViewManager::instance().closeAlertAll();
        game.onLine = game.isLost = game.isLoginSDK = false;
    }

    void connect()
    {
        CommandManager::instance().registerServer(server.address("/gateway/?v=1.4.0"), "http_api");
    }
    void answers() { app.run(0.2); } // Long enough for all that is under way.

    // Calls a method as no feature does, and gives the whole reply; none when the call ended without success.
    Value ask(const String& method, const Value& params = Value::record())
    {
        const auto view = make<Component>();
        const auto command = CommandManager::instance().regsiter<Asker, ServerBase>(*view);
        command->send(method, params);
        answers();
        CommandManager::instance().unregister(*view);
        return command->reply;
    }
    // Logs in a player who has just created the role.
    void enter(const String& leader = "A900")
    {
        const Value account
            = Value::record({ { "session_key", "lin" }, { "sessionid", "lamp" }, { "zone", "1-01" } });
        ask("user.login", account);
        ask("user.init_user", Value::record({ { "name", "阿灯" }, { "leader_aid", leader } }));
        user.setUserData(ask("user.login", account)["data"]);
    }

    Standin server { 0, World::unguided() };

private:
    class Asker final : public CommandBase {
    public:
        using CommandBase::CommandBase;
        void send(const String& method, const Value& params) { server()->sendMessage(method, "ask", params); }
        void serverMessage(const String&, const Value& data) override { reply = data; }
        Value reply;
    };
};
