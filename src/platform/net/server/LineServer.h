#pragma once

#include "platform/value/Value.h"

#include <optional>

// A TCP server on the loopback address that talks in lines ended by CR LF: for tests and for the stand-in of
// the chat server. The handler runs on the server's own thread; all else may be called from any thread.
class LineServer {
public:
    using Connection = int; // Numbered from 1.
    using Handler = std::function<void(LineServer& server, Connection connection, const String& line)>;

    explicit LineServer(Handler handler, int port = 0); // 0 takes a free port.
    ~LineServer();
    LineServer(const LineServer&) = delete;
    LineServer& operator=(const LineServer&) = delete;

    int port() const;
    // As it stands, so that a test can split lines. 0 sends to all.
    void send(Connection connection, std::string_view text);
    void sendLine(Connection connection, std::string_view line) { send(connection, String(line) + "\r\n"); }
    enum class Ending { Close, Break }; // Break tears the line down like a lost network.
    void close(
        Connection connection, Ending ending = Ending::Close); // After all that was sent. 0 closes all.

private:
    struct State;
    std::unique_ptr<State> m_state;
};
