#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Scope.h"

// A TCP client, used for one connection after another. Bytes that came before a close are delivered before
// its notice.
class Socket final : public EventTarget {
public:
    // Events. Closing it oneself raises none.
    static constexpr const char* kConnected = "connected";
    static constexpr const char* kData = "data"; // Bytes can be read.
    static constexpr const char* kClosed = "closed"; // By the other side.
    static constexpr const char* kError = "error"; // The attempt failed, or the line broke.

    ~Socket() override;

    void connect(const String& host, int port); // Closes first, silently.
    void close();
    bool isConnected() const { return m_isConnected; }
    Bytes readAll(); // All that has come.
    void write(ByteView bytes); // At once; nothing while unconnected.
    void write(std::string_view text) { write(bytesOf(text)); }

private:
    struct Line; // One connection, shared with the network thread.
    void begin();
    void end(const char* notice);
    void receive(const Bytes& bytes);
    void readOn();

    std::shared_ptr<Line> m_line;
    Ref<Cancelable> m_attempt; // Ends an attempt without an answer.
    Bytes m_received;
    bool m_isConnected = false;
    bool m_isWaiting = false; // The network thread waits until more may come.
};
