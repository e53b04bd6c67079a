/*
 * Runs a TCP server whose sockets, readers and table of connections are used on one thread, the
 * one that runs the io_context. An accepted socket gets the next number and then loops through
 * read, which hands each full line to the handler. send and close may come from other threads, so
 * they post their work to the context instead of touching the table. Work posted by one thread
 * runs in the order it was posted, which keeps a close behind the sends before it.
 */
#include "platform/net/server/LineServer.h"

#include "platform/net/LineReader.h"

#include <asio.hpp>
#include <thread>

using asio::ip::tcp;

// All but the port belongs to the server's thread.
struct LineServer::State {
    struct Line {
        explicit Line(tcp::socket socket)
            : socket(std::move(socket))
        {
        }
        tcp::socket socket;
        std::array<uint8_t, 4096> buffer;
        LineReader reader;
    };

    // The port is read back from the acceptor, because for 0 the system picks one.
    State(LineServer& server, Handler handler, int port)
        : server(server)
        , handler(std::move(handler))
        , acceptor(context, tcp::endpoint(asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)))
        , port(acceptor.local_endpoint().port())
    {
    }

    void accept()
    {
        acceptor.async_accept([this](const std::error_code& error, tcp::socket socket) {
            if (error)
                return;
            const Connection number = ++lastNumber;
            lines[number] = std::make_shared<Line>(std::move(socket));
            read(number);
            accept();
        });
    }

    void read(Connection number)
    {
        const auto line = lines[number];
        // The callback shares ownership of the line, so socket and buffer outlive an erase from
        // the map while a read is under way.
        line->socket.async_read_some(
            asio::buffer(line->buffer), [this, line, number](const std::error_code& error, size_t size) {
                if (error) {
                    lines.erase(number);
                    return;
                }
                line->reader.add(ByteView(line->buffer).first(size));
                while (const auto text = line->reader.next())
                    handler(server, number, *text);
                // A close may have run after the read finished but before this callback. Reading
                // on would then create an empty entry through lines[number].
                if (lines.contains(number))
                    read(number);
            });
    }

    template <class Function> void forLines(Connection number, Function function)
    {
        // Walks a copy of the map, because close erases entries on the way.
        for (const auto& [known, line] : std::map(lines))
            if (number == 0 || number == known)
                function(known, *line);
    }

    LineServer& server;
    const Handler handler;
    asio::io_context context;
    tcp::acceptor acceptor;
    const int port;
    Connection lastNumber = 0;
    std::map<Connection, std::shared_ptr<Line>> lines;
    std::thread thread;
};

LineServer::LineServer(Handler handler, int port)
    : m_state(std::make_unique<State>(*this, std::move(handler), port))
{
    m_state->accept();
    // The thread starts after accept has given the context work; with none, run would return at
    // once.
    m_state->thread = std::thread([state = m_state.get()] { state->context.run(); });
}

LineServer::~LineServer()
{
    // run returns once the callback in progress is done, and the join keeps State alive until
    // then.
    m_state->context.stop();
    m_state->thread.join();
}

int LineServer::port() const { return m_state->port; }

void LineServer::send(Connection connection, std::string_view text)
{
    // The text is copied, as the caller's view may be gone by the time the server's thread gets
    // here.
    asio::post(m_state->context, [state = m_state.get(), connection, text = String(text)] {
        state->forLines(connection, [&](Connection, State::Line& line) {
            std::error_code ignored;
            asio::write(line.socket, asio::buffer(text), ignored);
        });
    });
}

void LineServer::close(Connection connection, Ending ending)
{
    asio::post(m_state->context, [state = m_state.get(), connection, ending] {
        state->forLines(connection, [&](Connection number, State::Line& line) {
            std::error_code ignored;
            if (ending == Ending::Break) // Closing without lingering resets the line.
                line.socket.set_option(asio::socket_base::linger(true, 0), ignored);
            line.socket.close(ignored);
            state->lines.erase(number);
        });
    });
}
