#pragma once

#include "platform/net/server/LineServer.h"
#include "standin/Player.h"

#include <mutex>

// The chat server: lets the present player in, and passes on what is said over the gateway.
class ChatHall {
public:
    static void say(Player& player, const Value& message); // It goes out when the call has succeeded.

    ChatHall();
    LineServer& line() { return m_line; }
    void follow(Player& player); // After each call.

private:
    void received(LineServer::Connection connection, const String& text);

    std::mutex m_mutex;
    String m_uid, m_session;
    LineServer::Connection m_guest = 0; // The last one that was let in.
    LineServer m_line; // Last, so that its thread ends first.
};
