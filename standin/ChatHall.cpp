/*
 * Queues chat messages in the player's notes during a call and sends them to the one connection
 * that has logged in. say() only appends; follow() then flushes and erases the queue, so messages
 * of a change that Player::attempt() rolls back never go out. m_mutex guards uid, session and
 * guest, which follow() shares with the line's callback.
 */
#include "standin/ChatHall.h"

#include "platform/value/Json.h"

namespace {

constexpr const char* kOutbox = "chat outbox";
constexpr int kLoggedOut = 100000;

}

void ChatHall::say(Player& player, const Value& message)
{
    if (!player.notes.has(kOutbox))
        player.notes.set(kOutbox, Value::list());
    player.notes[kOutbox].push(message);
}

ChatHall::ChatHall()
    : m_line([this](LineServer&, LineServer::Connection connection, const String& text) {
        received(connection, text);
    })
{
}

void ChatHall::follow(Player& player)
{
    const std::lock_guard guard(m_mutex);
    m_uid = player.record()["uid"].toText();
    // A new session drops the guest, who was let in with the former key and has to log in again.
    if (const String session = player.record()["sessionid"].toText();
        std::exchange(m_session, session) != session)
        m_guest = 0;
    for (const Value& message : player.notes[kOutbox].items())
        if (m_guest != 0)
            m_line.sendLine(m_guest, writeJson(message));
    player.notes.erase(kOutbox);
}

void ChatHall::received(LineServer::Connection connection, const String& text)
{
    const Value message = readJson(text).value_or(Value());
    if (message["method"] != "login")
        return; // Heartbeats need no answer.
    const std::lock_guard guard(m_mutex);
    // Before the first follow() the session is empty, and an empty key must not match it.
    const bool isKnown
        = !m_session.empty() && message["uid"].toText() == m_uid && message["key"].toText() == m_session;
    if (isKnown)
        m_guest = connection;
    m_line.sendLine(connection,
        writeJson(isKnown ? Value::record({ { "method", "login" }, { "status", "ok" } })
                          : Value::record({ { "method", "err" }, { "code", kLoggedOut } })));
}
