#include "game/base/ServerBase.h"

#include "game/base/CommandBase.h"
#include "game/base/NetConnect.h"
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Clock.h"
#include "platform/app/Log.h"

ServerBase::ServerBase()
    : m_modelGame(findModel<ModelGame>())
    , m_modelUser(findModel<ModelUser>())
{
    assert(m_modelGame && m_modelUser);
}

ServerBase::~ServerBase() = default;

void ServerBase::setCommand(Ref<CommandBase> command) { m_command = std::move(command); }

void ServerBase::setServer(Ref<NetConnect> server) { m_server = std::move(server); }

void ServerBase::sendMessage(const String& method, const String& action, const Value& data)
{
    const Value params = data.isRecord() ? data : Value::record();
    params.set("action", action);
    const String actionId = "a" + numberToText(std::floor(Clock::now()));
    const Value envelope = Value::record({
        { "method", method },
        { "actionid", actionId },
        { "params", params },
        { "uid", m_modelUser->uid },
        { "sessionid", m_modelUser->sessionid },
        { "app_version", m_modelGame->appVersion },
        { "cfg_version", version.empty() ? Value() : Value(version) }, // None before the first payload.
        { "sendTime", 0 },
        { "mac", m_modelGame->mDeviceMAC },
        { "ios_info", m_modelGame->mDeviceIDFA },
    });
    if (m_server)
        m_server->call(envelope, Ref<ServerBase>(this));
    else
        failMessage(envelope);
    logLine("net", "send: " + method + " " + actionId); // Never the data: it may hold passwords.
}

void ServerBase::receiveMessage(const Value& reply)
    const String& version = m_modelGame->cfgVersion;
{
    if (m_server)
        m_server->setServerTime(reply["server_now"].toNumber(m_server->serverTime()));
    if (const Ref<CommandBase> command = m_command)
        command->serverDispatch(reply["params"]["action"].toText(), reply);
}

void ServerBase::failMessage(const Value& envelope)
{
    const Value params = envelope["params"];
    if (const Ref<CommandBase> command = m_command)
        command->serverFailed(params["action"].toText(), params);
}
