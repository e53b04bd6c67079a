/*
 * Runs the chat's own socket and turns what it reports into events. Bytes are collected in
 * m_lines, and each full line that parses as a record is raised as a ServerEvent, which PanelChat
 * receives. Changes of the connection are raised as ServerStatusEvents.
 */
#include "game/view/panel/chat/socket/Server.h"

#include "platform/app/Log.h"
#include "platform/value/Json.h"

Server& Server::getInstance()
{
    static const Ref<Server> server = make<Server>();
    return *server;
}

void Server::connectGameServer(const String& host, int port)
{
    // Drops the old listeners and any half-read line, so nothing of the former connection mixes
    // with the new one.
    closeGameServer();
    m_socket->on(Socket::kConnected, this, &Server::connected);
    m_socket->on(Socket::kData, this, &Server::received);
    m_socket->on(Socket::kError, this, &Server::failed);
    m_socket->on(Socket::kClosed, this, &Server::closed);
    m_socket->connect(host, port);
}

void Server::closeGameServer()
{
    // The listeners go before the socket closes, so that closing it here does not reach closed().
    m_socket->offAll();
    m_socket->close();
    m_lines.clear();
}

void Server::send(const Value& message)
{
    if (getConnected() && !message.isNone())
        m_socket->write(writeJson(message) + "\r\n");
    else
        logLine("chat", "Nothing is sent without a connection.");
}

void Server::connected(Event&)
{
    ServerStatusEvent event(ServerStatusEvent::CONNECT_SUCCESS);
    raise(event);
}

void Server::received(Event&)
{
    m_lines.add(m_socket->readAll());
    // One read may bring several records or only part of one; a part stays in m_lines for the next
    // read.
    while (const auto line = m_lines.next()) {
        const auto message = readJson(*line);
        if (!message || !message->isRecord()) {
            logLine("chat", "A message could not be read.");
            continue;
        }
        ServerEvent event(*message);
        raise(event);
    }
    if (!m_lines.isOverlong())
        return;
    // Closed before the event is raised, so a listener that connects again at once is not cut off.
    closeGameServer();
    ServerStatusEvent event(ServerStatusEvent::CONNECT_FAIL, "An endless message.");
    raise(event);
}

void Server::failed(Event&)
{
    ServerStatusEvent event(ServerStatusEvent::CONNECT_FAIL, "The connection failed.");
    raise(event);
}

void Server::closed(Event&)
{
    ServerStatusEvent event(ServerStatusEvent::CONNECT_CLOSE);
    raise(event);
}
