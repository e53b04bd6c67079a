#pragma once

#include "platform/value/Event.h"

// The way into the chat: connects, logs in and keeps the line alive. Like the line it outlives all screens.
class ChatSession final : public Object {
public:
    static ChatSession& instance();

    void open(); // Shows the chat: at once on a line that stands, else after the login.
    bool isLoggedIn() const;

private:
    enum class State : uint8_t { Out, LoggingIn, In };

    void connected(Event& event);
    void received(Event& event);
    void lost(Event& event);
    void refused(int code, const String& serverText);
    void close();
    void beat(int seconds);
    void showChat();
    static int currentBeat(int seconds);

    State m_state = State::Out;
    bool m_isAwaited = false; // The player has asked for the chat, and does not see it yet.
    int m_lastBeat = 0;
};
