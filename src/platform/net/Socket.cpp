/*
 * Runs a TCP client on two threads: the game thread owns the socket object and the bytes received,
 * a network thread runs the asio operations on a Line. Orders go over with asio::post; results
 * come back through the Loop and find their socket by the line's number, so results of a line
 * already given up reach nobody. After connecting, the line reads one part and then pauses until
 * receive() or readAll() lets it go on.
 */
#include "platform/net/Socket.h"

#include "platform/app/Loop.h"

#include <asio.hpp>
#include <deque>
#include <thread>

using asio::ip::tcp;

namespace {

constexpr double kLongestAttemptMs = 20'000;
constexpr size_t kMostUnread = 4u << 20; // Beyond this the other side has to wait.

// The context is never destroyed: sockets may close while the program ends.
asio::io_context& network()
{
    static asio::io_context& context = *new asio::io_context;
    // The work guard keeps run() from returning while no socket has anything to do. It is declared
    // before the thread, so it exists when run() starts.
    struct Runner {
        asio::executor_work_guard<asio::io_context::executor_type> work = asio::make_work_guard(context);
        std::thread thread { [] { context.run(); } };
        ~Runner()
        {
            context.stop();
            thread.join();
        }
    };
    static Runner runner;
    return context;
}

// The game thread's own.
std::map<uint64_t, Socket*>& sockets()
{
    // Left undestroyed as well, since a socket destroyed at the very end still erases its entry
    // here.
    static auto& map = *new std::map<uint64_t, Socket*>;
    return map;
}

}

// All but the number belongs to the network thread.
struct Socket::Line : std::enable_shared_from_this<Socket::Line> {
    explicit Line(uint64_t number)
        : number(number)
    {
    }

    void connect(const String& host, int port);
    void read();
    void write(Bytes bytes);
    void writeNext();
    void close()
    {
        std::error_code ignored;
        resolver.cancel();
        socket.close(ignored);
        // A handler that was queued with success before the close still runs; it sees this flag
        // and stops.
        isClosed = true;
    }

    // Runs a method of the socket on the game thread, if this is still its line.
    template <class Function> Loop::Answer forSocket(Function function) const
    {
        // Copies the number instead of holding a pointer: the lookup happens later, on the game
        // thread, and the socket may be gone by then.
        return [number = number, function] {
            const auto place = sockets().find(number);
            if (place != sockets().end())
                function(*place->second);
        };
    }

    const uint64_t number; // Also the ticket of the attempt.
    tcp::resolver resolver { network() };
    tcp::socket socket { network() };
    std::array<uint8_t, 65536> buffer;
    std::deque<Bytes> unsent;
    bool isClosed = false;
};

void Socket::Line::connect(const String& host, int port)
{
    const auto finish = [self = shared_from_this()](const std::error_code& error) {
        const bool isConnected = !error && !self->isClosed;
        if (isConnected) {
            std::error_code ignored;
            self->socket.set_option(tcp::no_delay(true), ignored);
            self->socket.set_option(asio::socket_base::keep_alive(true), ignored);
            self->read();
        }
        // The ticket is answered for a closed line too; forSocket() then finds no entry and does
        // nothing.
        Loop::instance().answer(self->number, self->forSocket([isConnected](Socket& socket) {
            isConnected ? socket.begin() : socket.end(kError);
        }));
    };
    resolver.async_resolve(host, std::to_string(port),
        [self = shared_from_this(), finish](
            const std::error_code& error, const tcp::resolver::results_type& places) {
            // Without the check for a closed line, async_connect would open the socket again after
            // close().
            if (error || self->isClosed)
                finish(error ? error : asio::error::operation_aborted);
            else
                asio::async_connect(self->socket, places,
                    [finish](const std::error_code& result, const tcp::endpoint&) { finish(result); });
        });
}

void Socket::Line::read()
{
    socket.async_read_some(
        asio::buffer(buffer), [self = shared_from_this()](const std::error_code& error, size_t size) {
            if (self->isClosed)
                return;
            if (error) {
                const char* notice = error == asio::error::eof ? kClosed : kError;
                Loop::instance().tell(self->forSocket([notice](Socket& socket) { socket.end(notice); }));
                self->close();
                return;
            }
            // The next part is read when this one has arrived, so a flood of data cannot pile up.
            Loop::instance().tell(
                self->forSocket([bytes = Bytes(self->buffer.begin(), self->buffer.begin() + size)](
                                    Socket& socket) { socket.receive(bytes); }));
        });
}

void Socket::Line::write(Bytes bytes)
{
    unsent.push_back(std::move(bytes));
    // Only one write may run at a time. The first of two quick calls finds one entry and starts;
    // the second finds two and leaves its bytes to the handler. After an error the front stays, so
    // nothing starts again.
    if (unsent.size() == 1)
        writeNext();
}

void Socket::Line::writeNext()
{
    asio::async_write(socket, asio::buffer(unsent.front()),
        [self = shared_from_this()](const std::error_code& error, size_t) {
            if (error)
                return; // Reading fails too and tells.
            self->unsent.pop_front();
            if (!self->unsent.empty())
                self->writeNext();
        });
}

Socket::~Socket() { close(); }

void Socket::connect(const String& host, int port)
{
    close();
    m_line = std::make_shared<Line>(Loop::instance().ask());
    sockets().emplace(m_line->number, this);
    m_attempt = Timer::once(kLongestAttemptMs, { this, [this] { end(kError); } });
    asio::post(network(), [line = m_line, host, port] { line->connect(host, port); });
}

void Socket::close()
{
    m_received.clear();
    m_isConnected = m_isWaiting = false;
    if (m_attempt)
        std::exchange(m_attempt, nullptr)->cancel();
    if (!m_line)
        return;
    sockets().erase(m_line->number);
    asio::post(network(), [line = std::exchange(m_line, nullptr)] { line->close(); });
}

void Socket::begin()
{
    std::exchange(m_attempt, nullptr)->cancel();
    m_isConnected = true;
    raise(kConnected);
}

// What came before stays readable until the next connection.
void Socket::end(const char* notice)
{
    // close() empties m_received, so the bytes are set aside first. The notice comes last, when a
    // listener may already connect again.
    Bytes received = std::move(m_received);
    close();
    m_received = std::move(received);
    raise(notice);
}

void Socket::receive(const Bytes& bytes)
{
    m_received.insert(m_received.end(), bytes.begin(), bytes.end());
    m_isWaiting = true;
    // A listener may let go of the last reference, and readOn() still needs the members.
    const Ref<Socket> alive(this);
    raise(kData);
    readOn();
}

void Socket::readOn()
{
    // A listener that called readAll() may already have asked for the next part; the cleared flag
    // then prevents a second read into the same buffer. With 4,194,303 bytes unread, one more part
    // of up to 65,536 is still fetched.
    if (!m_line || !m_isWaiting || m_received.size() >= kMostUnread)
        return;
    m_isWaiting = false;
    asio::post(network(), [line = m_line] {
        if (!line->isClosed)
            line->read();
    });
}

Bytes Socket::readAll()
{
    // Emptied first, so that readOn() sees room again and wakes a line that had reached the limit.
    Bytes bytes = std::exchange(m_received, {});
    readOn();
    return bytes;
}

void Socket::write(ByteView bytes)
{
    if (m_isConnected)
        asio::post(network(), [line = m_line, copy = Bytes(bytes.begin(), bytes.end())]() mutable {
            line->write(std::move(copy));
        });
}
