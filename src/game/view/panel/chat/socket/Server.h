#pragma once

#include "platform/net/LineReader.h"
#include "platform/net/Socket.h"

// What becomes of the connection to the chat server.
class ServerStatusEvent final : public Event {
public:
    static constexpr std::string_view CONNECT_SUCCESS = "ConnectSuccess";
    static constexpr std::string_view CONNECT_FAIL = "ConnectFail";
    static constexpr std::string_view CONNECT_CLOSE = "ConnectClose"; // By the other side.

    explicit ServerStatusEvent(std::string_view type, String status = {})
        : Event(type)
        , status(std::move(status))
    {
    }

    String status;
};

// A message of the chat server; `data` is the record.
class ServerEvent final : public Event {
public:
    static constexpr std::string_view RECEIVE_DATA = "RECEIVE_DATA";

    explicit ServerEvent(Value message)
        : Event(RECEIVE_DATA, std::move(message))
    {
    }
};

// The one line to the chat server: JSON records, each ended by CR LF.
class Server final : public EventTarget {
public:
    static Server& getInstance();

    void connectGameServer(const String& host, int port); // Closes first.
    void closeGameServer(); // Raises nothing.
    void send(const Value& message);
    bool getConnected() const { return m_socket->isConnected(); }

private:
    void connected(Event&);
    void received(Event&);
    void failed(Event&);
    void closed(Event&);

    Ref<Socket> m_socket = make<Socket>();
    LineReader m_lines;
};
