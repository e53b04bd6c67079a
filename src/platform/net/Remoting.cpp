/*
 * Sends each call as an HTTP post of its own and matches the reply to its handlers. call() files
 * them in m_calls under a number that also goes out as the answer target, and finish() takes them
 * out again. Failures are raised as kStatus events instead of going to onFault, which is for
 * faults that the server reports.
 */
#include "platform/net/Remoting.h"

#include "platform/app/Log.h"
#include "platform/app/Loop.h"
#include "platform/native/web/WebChannel.h"
#include "platform/net/Http.h"
#include "platform/net/RemotingMessage.h"

RemotingConnection::~RemotingConnection() { close(); }

void RemotingConnection::connect(const String& address)
{
    close();
    if (isWebAddress(address))
        m_address = address;
    else
        postStatus(kConnectionFailed, {});
}

void RemotingConnection::close()
{
    m_address.clear();
    for (const auto& [number, call] : std::exchange(m_calls, {}))
        call.transfer->cancel();
}

void RemotingConnection::postStatus(const char* code, const Value& request)
{
    // The event waits in the loop and holds just a weak reference, so it does not keep a dropped
    // connection alive.
    Loop::instance().post([self = Weak(this), code, request] {
        if (const Ref<RemotingConnection> alive = self.lock())
            alive->raise(kStatus, Value::record({ { "code", code }, { "request", request } }));
    });
}

void RemotingConnection::call(const String& service, const Value& record, Handler onResult, Handler onFault)
{
    if (!isConnected())
        return;
    const int number = ++m_lastNumber;
    auto message = writeRemotingRequest({ service, "/" + std::to_string(number), record });
    if (!message) {
        logLine("remoting", "a request holds itself and cannot be sent");
        postStatus(kCallFailed, record);
        return;
    }
    HttpRequest request;
    request.address = m_address;
    request.contentType = "application/x-amf";
    request.body = std::move(*message);
    Ref<Cancelable> transfer
        = httpSend(std::move(request), [this, number](HttpReply& reply) { finish(number, reply); });
    // Filed after the sending, which works because the reply comes later through the loop.
    m_calls.emplace(number, Call { record, std::move(onResult), std::move(onFault), std::move(transfer) });
}

void RemotingConnection::finish(int number, const HttpReply& reply)
{
    // A handler may drop the last reference to this connection, which raise() below still needs.
    const Ref<RemotingConnection> alive(this);
    // Taken out before a handler runs, so that close() inside it cannot destroy the handler in
    // use. The number must be there: close() cancels what it removes, so finish() is not called
    // for it.
    const Call call = std::move(m_calls.extract(number).mapped());
    const String target = "/" + std::to_string(number);
    const auto answers = reply.isOk ? readRemotingAnswers(reply.body) : std::nullopt;
    for (const RemotingMessage& answer : answers.value_or(std::vector<RemotingMessage>())) {
        // Call 7 was sent with the target "/7" and is answered to "/7/onResult" or "/7/onStatus".
        if (answer.target == target + "/onResult") {
            call.onResult(answer.body);
            return;
        }
        if (answer.target == target + "/onStatus") {
            call.onFault(answer.body);
            return;
        }
    }
    logLine("remoting", reply.isOk ? "an answer is no message of ours" : "a call failed: " + reply.error);
    raise(kStatus, Value::record({ { "code", kCallFailed }, { "request", call.request } }));
}
