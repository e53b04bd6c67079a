/*
 * Wraps one remoting connection and lets the shell hold one at a time through RpcStaticCall.
 * connectNet must come before callService, which otherwise drops the call without running either
 * handler.
 */
#include "shell/RemotingConnect.h"

RemotingConnect::RemotingConnect(const String& address, String service)
    : m_connection(make<RemotingConnection>())
    , m_service(std::move(service))
{
    // Listens before connecting, so that an early failure is not missed.
    m_connection->on(RemotingConnection::kStatus, this, &RemotingConnect::statusCame);
    m_connection->connect(address);
}

void RemotingConnect::call_service(const Value& record, Handler onResult, Handler onFault)
{
    m_connection->call(m_service, record, std::move(onResult), std::move(onFault));
}

void RemotingConnect::closeNet()
{
    // Listeners go first, so that closing on purpose is not raised as NET_ERROR.
    m_connection->offAll();
    m_connection->close();
}

void RemotingConnect::statusCame(Event& event) { raise(NET_ERROR, event.data); }

void RpcStaticCall::connectNet(const String& address, const String& service)
{
    closeNet();
    $remoting = make<RemotingConnect>(address, service);
}

void RpcStaticCall::closeNet()
{
    // The shared reference is emptied before closing, while the local one keeps the connection
    // alive.
    if (const auto old = std::exchange($remoting, nullptr))
        old->closeNet();
}

void RpcStaticCall::callService(
    const Value& record, RemotingConnect::Handler onResult, RemotingConnect::Handler onFault)
{
    if ($remoting)
        $remoting->call_service(record, std::move(onResult), std::move(onFault));
}
