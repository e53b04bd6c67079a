#pragma once

#include "platform/net/Remoting.h"

// A connection to one service of the gateway. Whatever goes wrong on the way is raised as NET_ERROR.
class RemotingConnect final : public EventTarget {
public:
    static constexpr std::string_view NET_ERROR = "NET_ERROR";
    using Handler = RemotingConnection::Handler;

    RemotingConnect(const String& address, String service);

    void call_service(const Value& record, Handler onResult, Handler onFault);
    void closeNet();

private:
    void statusCame(Event& event);

    const Ref<RemotingConnection> m_connection;
    const String m_service;
};

// The shell's one connection at a time.
class RpcStaticCall final {
public:
    RpcStaticCall() = delete;

    static inline Ref<RemotingConnect> $remoting;

    static void connectNet(const String& address, const String& service); // Closes the present one.
    static void closeNet();
    static void callService(
        const Value& record, RemotingConnect::Handler onResult, RemotingConnect::Handler onFault = {});
};
