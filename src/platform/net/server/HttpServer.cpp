/*
 * Serves HTTP on the loopback address from a single thread that runs one asio context. A
 * connection goes from readHead() to readBody(), handle() and send(), then back to readHead(), so
 * its requests are answered one after another. Handlers, listener and scripted troubles are shared
 * with the callers' threads under a mutex; connections and waiting answers belong to the server
 * thread, and callers reach them by posting a function and waiting for it. A trouble can replace,
 * delay, hold back or cut an answer.
 */
#include "platform/net/server/HttpServer.h"

#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/net/RemotingMessage.h"
#include "platform/value/Encoding.h"

#include <asio.hpp>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <future>
#include <thread>

using asio::ip::tcp;

namespace {

constexpr size_t kLongestHead = 64u << 10;
constexpr size_t kLongestBody = 64u << 20;

std::string_view trimmed(std::string_view text)
{
    const size_t first = text.find_first_not_of(" \t");
    return first == std::string_view::npos ? ""
                                           : text.substr(first, text.find_last_not_of(" \t") - first + 1);
}

struct Parsed {
    ServerRequest request;
    size_t bodySize = 0;
};

std::optional<Parsed> parseHead(std::string_view head)
{
    Parsed parsed;
    const std::string_view first = head.substr(0, head.find("\r\n"));
    // Without a space find() gives npos, and adding 1 wraps it to 0. For "GET /a%20b?x=1 HTTP/1.1"
    // the target begins at 4, the path becomes "/a b" and the query "x=1".
    const size_t targetBegin = first.find(' ') + 1;
    const size_t targetEnd = first.find(' ', targetBegin);
    if (targetBegin == 0 || targetEnd == std::string_view::npos)
        return {};
    const std::string_view target = first.substr(targetBegin, targetEnd - targetBegin);
    const size_t query = std::min(target.find('?'), target.size());
    parsed.request.method = first.substr(0, targetBegin - 1);
    // Split at the question mark before decoding, so that an encoded one stays part of the path.
    parsed.request.path = decodeComponent(target.substr(0, query));
    parsed.request.query = target.substr(std::min(query + 1, target.size()));
    for (size_t line = first.size() + 2; line < head.size();) {
        const size_t end = std::min(head.find("\r\n", line), head.size());
        const size_t colon = head.find(':', line);
        // A line without a colon of its own finds a later line's colon, or none, and is skipped. A
        // repeated name keeps its last value.
        if (colon < end) {
            String name(head.substr(line, colon - line));
            std::transform(
                name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
            parsed.request.headers[name] = trimmed(head.substr(colon + 1, end - colon - 1));
        }
        line = end + 2;
    }
    const auto size = parsed.request.headers.find("content-length");
    // Text that is no number counts as 0, and a number too large for the type becomes the largest
    // value, which the limit then turns away.
    if (size != parsed.request.headers.end())
        parsed.bodySize = std::strtoull(size->second.c_str(), nullptr, 10);
    if (parsed.bodySize > kLongestBody)
        return {};
    return parsed;
}

String writeHead(const ServerReply& reply)
{
    String head = "HTTP/1.1 " + std::to_string(reply.status) + " -\r\nContent-Type: " + reply.contentType
        + "\r\nContent-Length: " + std::to_string(reply.body.size()) + "\r\n";
    if (!reply.location.empty())
        head += "Location: " + reply.location + "\r\n";
    return head + "\r\n";
}

constexpr const char* kCallType = "application/x-amf";

String contentTypeOf(const String& path)
{
    constexpr std::pair<std::string_view, const char*> kTypes[] = {
        { ".html", "text/html; charset=utf-8" },
        { ".css", "text/css; charset=utf-8" },
        { ".js", "text/javascript; charset=utf-8" },
        { ".json", "application/json" },
        { ".txt", "text/plain; charset=utf-8" },
        { ".xml", "text/xml" },
        { ".png", "image/png" },
        { ".jpg", "image/jpeg" },
        { ".svg", "image/svg+xml" },
    };
    for (const auto& [ending, type] : kTypes)
        if (path.ends_with(ending))
            return type;
    return "application/octet-stream";
}

ServerReply readFile(const std::filesystem::path& folder, String path)
{
    if (path.ends_with('/'))
        path += "index.html";
    // Joining an absolute path would replace the folder, hence relative_path(). With the folder
    // /srv/www, "/../x" becomes /srv/x, which no longer begins with all names of the folder and
    // gets a 404.
    const auto file = (folder / std::filesystem::path(path).relative_path()).lexically_normal();
    const auto [folderEnd, ignored] = std::mismatch(folder.begin(), folder.end(), file.begin(), file.end());
    std::ifstream stream(file, std::ios::binary);
    std::error_code error;
    if (folderEnd != folder.end() || !std::filesystem::is_regular_file(file, error) || !stream)
        return ServerReply::text("not found", 404);
    ServerReply reply { .contentType = contentTypeOf(path) };
    reply.body.assign(std::istreambuf_iterator<char>(stream), {});
    return reply;
}

}

struct HttpServer::State {
    struct Connection;

    // The port is read back from the acceptor, because 0 asks the system to choose one.
    State(int port)
        : acceptor(context, tcp::endpoint(asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)))
        , port(acceptor.local_endpoint().port())
    {
    }

    void accept();
    ServerReply answer(const ServerRequest& request);
    std::optional<Trouble> findTrouble(const ServerRequest& request);
    void closeConnections();

    // Declared first, so it is destroyed last, after the acceptor and the held-back answers that
    // use it.
    asio::io_context context;
    tcp::acceptor acceptor;
    const int port;
    std::atomic<int> requestCount = 0;
    std::atomic<int> connectionCount = 0;

    mutable std::mutex mutex; // For what follows.
    std::map<String, Handler> handlers;
    std::function<void(const ServerRequest&)> listener;
    std::vector<Trouble> troubles;

    // The server thread's own.
    std::vector<std::weak_ptr<Connection>> connections;
    // Each entry holds its connection, which stays open until the answer is released or thrown
    // away.
    std::vector<std::function<void()>> heldBack;
    std::vector<std::shared_ptr<std::function<void()>>> delayed;

    std::thread thread;
};

// Lives as long as an operation or a waiting answer holds it: each handler carries a shared_ptr,
// and when a step returns without starting another, the connection is destroyed and its socket
// closes.
struct HttpServer::State::Connection : std::enable_shared_from_this<Connection> {
    Connection(State& state, tcp::socket socket)
        : state(state)
        , socket(std::move(socket))
    {
    }

    void readHead();
    void readBody(Parsed parsed);
    void handle(const ServerRequest& request);
    void send(const ServerReply& reply, bool isCut);
    void holdBack(Loop::Ticket ticket, std::function<void()> goOn, std::optional<double> delayMs);

    State& state;
    tcp::socket socket;
    asio::steady_timer timer { socket.get_executor() };
    String received;
    String sent;
};

void HttpServer::State::Connection::readHead()
{
    // The string may already hold the next request, since one read can bring more than one head.
    // size counts up to and including the blank line; its last 2 bytes are left off, so the head
    // still ends with the "\r\n" of its last line.
    asio::async_read_until(socket, asio::dynamic_buffer(received, kLongestHead + kLongestBody), "\r\n\r\n",
        [self = shared_from_this()](const std::error_code& error, size_t size) {
            if (error || size > kLongestHead)
                return;
            auto parsed = parseHead(std::string_view(self->received).substr(0, size - 2));
            self->received.erase(0, size);
            if (parsed)
                self->readBody(std::move(*parsed));
        });
}

void HttpServer::State::Connection::readBody(Parsed parsed)
{
    // Of a body of 100 bytes with 30 already here, 70 are missing; with 130 here none are, and the
    // last 30 stay as the start of the next request.
    const size_t missing = parsed.bodySize - std::min(parsed.bodySize, received.size());
    asio::async_read(socket, asio::dynamic_buffer(received), asio::transfer_exactly(missing),
        [self = shared_from_this(), parsed](const std::error_code& error, size_t) mutable {
            if (error)
                return;
            const ByteView body = bytesOf(self->received).first(parsed.bodySize);
            parsed.request.body.assign(body.begin(), body.end());
            self->received.erase(0, parsed.bodySize);
            self->handle(parsed.request);
        });
}

// Runs once for each complete request. Drop, Status and Garbage return before answer(), so neither
// the listener nor a handler learns of such a request, though it is counted and uses up one of the
// trouble's times.
void HttpServer::State::Connection::handle(const ServerRequest& request)
{
    ++state.requestCount;
    const auto trouble = state.findTrouble(request);
    const auto ticketHeader = request.headers.find("x-ticket");
    const bool isTest = ticketHeader != request.headers.end() && Clock::isTestTime();
    const Loop::Ticket ticket = isTest ? std::strtoull(ticketHeader->second.c_str(), nullptr, 10) : 0;
    if (trouble && trouble->fault == Fault::Drop) {
        socket.close();
        return;
    }
    if (trouble && trouble->fault == Fault::Status) {
        send(ServerReply::text("error", trouble->status), false);
        return;
    }
    if (trouble && trouble->fault == Fault::Garbage) {
        send(ServerReply::text("<html>not what you asked for</html>"), false);
        return;
    }
    // The handler runs now even if the answer is to come late, so the reply shows the state at the
    // time of the request. goOn carries the connection and keeps it open meanwhile.
    const ServerReply reply = state.answer(request);
    const auto goOn = [self = shared_from_this(), reply, isCut = trouble && trouble->fault == Fault::Cut] {
        self->send(reply, isCut);
    };
    if (trouble && trouble->fault == Fault::HoldBack)
        holdBack(ticket, goOn, {});
    else if (trouble && trouble->fault == Fault::Delay)
        holdBack(ticket, goOn, trouble->delayMs);
    else
        goOn();
}

// Chooses who lets the answer go: releaseAnswers() if there is no delay, the connection's own
// timer if there is no ticket, and otherwise a timer of the application, whose callback posts back
// to the server thread.
void HttpServer::State::Connection::holdBack(
    Loop::Ticket ticket, std::function<void()> goOn, std::optional<double> delayMs)
{
    // Once the answer is on its way, a test waits for it again.
    auto release = [ticket, goOn = std::move(goOn)] {
        if (ticket)
            Loop::instance().holdBack(ticket, false);
        goOn();
    };
    if (!delayMs) {
        state.heldBack.push_back(std::move(release));
    } else if (!ticket) {
        timer.expires_after(std::chrono::microseconds(static_cast<int64_t>(*delayMs * 1000)));
        timer.async_wait([self = shared_from_this(), release](const std::error_code& error) {
            if (!error)
                release();
        });
    } else {
        // The timer belongs to the application; when it fires, the next step must already wait for the
        // answer. It may outlive the server, which therefore keeps the connection.
        const std::weak_ptr waiting
            = state.delayed.emplace_back(std::make_shared<std::function<void()>>(release));
        Loop::instance().tell([server = &state, ticket, waiting, delayMs = *delayMs] {
            Timer::once(delayMs, [server, ticket, waiting] {
                Loop::instance().holdBack(ticket, false);
                if (auto answer = waiting.lock())
                    asio::post(server->context, [server, answer = std::move(answer)] {
                        std::erase(server->delayed, answer);
                        (*answer)();
                    });
            });
        });
    }
    if (ticket)
        Loop::instance().holdBack(ticket, true);
}

void HttpServer::State::Connection::send(const ServerReply& reply, bool isCut)
{
    sent = writeHead(reply);
    sent += textOf(reply.body);
    // The head still announces the full length, so the client can tell that bytes are missing. A
    // body of 10 bytes loses 5; with an empty one the head loses its last byte.
    if (isCut)
        sent.resize(sent.size() - std::max<size_t>(1, reply.body.size() / 2));
    asio::async_write(
        socket, asio::buffer(sent), [self = shared_from_this(), isCut](const std::error_code& error, size_t) {
            if (error || isCut)
                self->socket.close();
            else
                self->readHead();
        });
}

void HttpServer::State::accept()
{
    acceptor.async_accept([this](const std::error_code& error, tcp::socket socket) {
        if (error)
            return; // Closed by refuse() or the end.
        ++connectionCount;
        std::error_code ignored;
        socket.set_option(tcp::no_delay(true), ignored);
        const auto connection = std::make_shared<Connection>(*this, std::move(socket));
        // Drops the entries of connections that have ended, or the list would grow with each new
        // one.
        std::erase_if(connections, [](const auto& known) { return known.expired(); });
        connections.push_back(connection);
        connection->readHead();
        accept();
    });
}

void HttpServer::State::closeConnections()
{
    heldBack.clear();
    for (const auto& known : std::exchange(connections, {}))
        if (const auto connection = known.lock())
            connection->socket.close();
}

// The mutex stays locked while the listener and the handler run. It is not recursive, so neither
// may call serve(), expect(), tellRequests() or lock() on this server.
ServerReply HttpServer::State::answer(const ServerRequest& request)
{
    const std::lock_guard guard(mutex);
    if (listener)
        listener(request);
    const Handler* best = nullptr;
    for (const auto& [path, handler] : handlers) // Sorted, so longer beginnings come later.
        if (request.path.starts_with(path))
            best = &handler;
    try {
        return best ? (*best)(request) : ServerReply::text("not found", 404);
    } catch (const std::exception& exception) {
        return ServerReply::text(exception.what(), 500);
    }
}

// Takes the first trouble that fits the path or the method of the body's first call. A body that
// is no call leaves the method empty, and then only a path or an empty "at" can fit.
std::optional<Trouble> HttpServer::State::findTrouble(const ServerRequest& request)
{
    const std::lock_guard guard(mutex);
    if (troubles.empty())
        return {};
    String method;
    if (const auto calls = readRemotingRequests(request.body); calls && !calls->empty())
        method = calls->front().body["method"].toText();
    for (auto trouble = troubles.begin(); trouble != troubles.end(); ++trouble) {
        if (!trouble->at.empty() && trouble->at != request.path && trouble->at != method)
            continue;
        // Copied before the erase, which destroys the entry. With times at 2 the first hit leaves
        // 1 and the second removes it.
        const Trouble found = *trouble;
        if (--trouble->times == 0)
            troubles.erase(trouble);
        return found;
    }
    return {};
}

ServerReply ServerReply::text(std::string_view text, int status)
{
    return {
        .status = status, .contentType = "text/plain; charset=utf-8", .body = Bytes(text.begin(), text.end())
    };
}

HttpServer::HttpServer(int port)
    : m_state(std::make_unique<State>(port))
{
    m_state->accept();
    m_state->thread = std::thread([state = m_state.get()] {
        // While connections are refused nothing may be pending, and without the guard run() would
        // return and the thread end.
        const auto work = asio::make_work_guard(state->context);
        state->context.run();
    });
}

HttpServer::~HttpServer()
{
    m_state->context.stop();
    m_state->thread.join();
}

int HttpServer::port() const { return m_state->port; }

String HttpServer::address(std::string_view path) const
{
    return "http://127.0.0.1:" + std::to_string(port()) + String(path);
}

void HttpServer::serve(const String& path, Handler handler)
{
    const std::lock_guard guard(m_state->mutex);
    m_state->handlers[path] = std::move(handler);
}

void HttpServer::serveFolder(const String& path, const String& folder)
{
    // Adding "/." and taking the parent gives "/srv/www" for both "/srv/www" and "/srv/www/". A
    // trailing slash would leave an empty last name in the path, and readFile() would then find no
    // file below it.
    const auto root = std::filesystem::absolute(folder + "/.").lexically_normal().parent_path();
    serve(path, [size = path.size(), root](const ServerRequest& request) {
        return readFile(root, "/" + request.path.substr(size));
    });
}

void HttpServer::serveCalls(const String& path, CallHandler handler)
{
    serve(path, [handler = std::move(handler)](const ServerRequest& request) {
        // Any page that is open in a browser may post here, but not of this type.
        const auto type = request.headers.find("content-type");
        if (type == request.headers.end() || type->second != kCallType)
            return ServerReply::text("no call", 415);
        const auto calls = readRemotingRequests(request.body);
        if (!calls || calls->empty())
            return ServerReply::text("no call", 400);
        // Only the first call of the envelope is answered. An answerTarget of "/1" gives
        // "/1/onResult", or "/1/onStatus" after a RemotingFault; a std::exception goes on to
        // answer(), which makes it a 500.
        const RemotingMessage& call = calls->front();
        RemotingMessage answer { call.answerTarget + "/onResult", "null", {} };
        try {
            answer.body = handler(call.target, call.body);
        } catch (const RemotingFault& fault) {
            answer.target = call.answerTarget + "/onStatus";
            answer.body = fault.status;
        }
        auto bytes = writeRemotingAnswer(answer);
        if (!bytes)
            return ServerReply::text("the result holds itself", 500);
        return ServerReply { .contentType = kCallType, .body = std::move(*bytes) };
    });
}

void HttpServer::tellRequests(std::function<void(const ServerRequest&)> listener)
{
    const std::lock_guard guard(m_state->mutex);
    m_state->listener = std::move(listener);
}

void HttpServer::expect(Trouble trouble)
{
    const std::lock_guard guard(m_state->mutex);
    m_state->troubles.push_back(std::move(trouble));
}

void HttpServer::releaseAnswers()
{
    std::promise<void> done; // A test's next step waits for the answers only once they are on their way.
    // The posted function may refer to done on this stack because the wait below lasts until it is
    // set. Called on the server thread, this would wait for itself forever.
    asio::post(m_state->context, [state = m_state.get(), &done] {
        for (const auto& release : std::exchange(state->heldBack, {}))
            release();
        done.set_value();
    });
    done.get_future().wait();
}

void HttpServer::refuse(bool refuses)
{
    std::promise<void> done;
    asio::post(m_state->context, [state = m_state.get(), refuses, &done] {
        std::error_code ignored;
        // Closing ends the pending accept with an error, which stops the chain in accept(). When
        // refuses is false, standing connections are kept and a new acceptor takes the same port.
        state->acceptor.close(ignored);
        if (refuses) {
            state->closeConnections();
        } else {
            state->acceptor = tcp::acceptor(state->context,
                tcp::endpoint(asio::ip::address_v4::loopback(), static_cast<uint16_t>(state->port)));
            state->accept();
        }
        done.set_value();
    });
    done.get_future().wait();
}

// While the caller keeps the lock no handler runs; serve(), expect() and tellRequests() would
// block on it in the same thread.
std::unique_lock<std::mutex> HttpServer::lock() const { return std::unique_lock(m_state->mutex); }

int HttpServer::requestCount() const { return m_state->requestCount; }

int HttpServer::connectionCount() const { return m_state->connectionCount; }
