/*
 * Wraps a feature's request in an envelope with the user's session and the app's versions, and
 * hands it to the connection together with this sender. Replies and failures come back here and go
 * on to the command, which is picked by the action tag in the params. Questions that met a busy
 * method wait in one table shared by all senders, and the end of a call to that method sends them
 * again.
 */
#include "game/base/ServerBase.h"

#include "game/base/CommandBase.h"
#include "game/base/NetConnect.h"
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Clock.h"
#include "platform/app/Log.h"
#include "platform/app/Loop.h"

#include <map>

namespace {

struct Question {
    Weak<ServerBase> sender; // Gone with its screen.
    String action;
    Value data;
};

// The latest that was dropped, by its method.
std::map<String, Question>& droppedQuestions()
{
    // Not destroyed at exit, so a sender that outlives other statics can still use it.
    static auto& questions = *new std::map<String, Question>;
    return questions;
}

}

ServerBase::ServerBase()
    : m_modelGame(findModel<ModelGame>())
    , m_modelUser(findModel<ModelUser>())
{
    assert(m_modelGame && m_modelUser);
}

ServerBase::~ServerBase() = default;

void ServerBase::setCommand(Ref<CommandBase> command) { m_command = std::move(command); }

void ServerBase::setServer(Ref<NetConnect> server) { m_server = std::move(server); }

void ServerBase::sendMessage(std::string_view method, const String& action, const Value& data)
{
    const Value params = data.isRecord() ? data : Value::record();
    params.set("action", action);
    // A clock value of 12345.67 gives "a12345".
    const String actionId = "a" + numberToText(std::floor(Clock::now()));
    const String& version = m_modelGame->cfgVersion;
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
    // Without a connection the command learns of the failure at once, before sendMessage returns.
    if (m_server)
        m_server->call(envelope, Ref<ServerBase>(this));
    else
        failMessage(envelope);
    logLine("net", "send: " + String(method) + " " + actionId); // Never the data: it may hold passwords.
}

void ServerBase::ask(std::string_view method, const String& action, const Value& data)
{
    // One place per method: a later question replaces an earlier one that is still waiting.
    if (m_server && m_server->isPending(method))
        droppedQuestions()[String(method)] = { this, action, data };
    sendMessage(method, action, data);
}

void ServerBase::callEnded(const String& method)
{
    const auto place = droppedQuestions().find(method);
    if (place == droppedQuestions().end())
        return;
    // A copy, because erasing destroys the entry. It is erased before the question is asked again,
    // as ask may store it anew.
    const Question question = place->second;
    droppedQuestions().erase(place);
    if (question.sender.get() == this)
        return; // Asked twice, and answered.
    // The channel is busy with the method until its reply has been handled.
    Loop::instance().post([method, question] {
        if (const Ref<ServerBase> sender = question.sender.lock())
            sender->ask(method, question.action, question.data);
    });
}

void ServerBase::receiveMessage(const Value& reply)
{
    callEnded(reply["method"].toText());
    // A reply without a time leaves the server time as it is.
    if (m_server)
        m_server->setServerTime(reply["server_now"].toNumber(m_server->serverTime()));
    // The local reference keeps the command alive even if its handler sets another one.
    if (const Ref<CommandBase> command = m_command)
        command->serverDispatch(reply["params"]["action"].toText(), reply);
}

void ServerBase::failMessage(const Value& envelope)
{
    callEnded(envelope["method"].toText());
    const Value params = envelope["params"];
    if (const Ref<CommandBase> command = m_command)
        command->serverFailed(params["action"].toText(), params);
}
