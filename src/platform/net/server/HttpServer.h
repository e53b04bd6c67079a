#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Value.h"

#include <map>
#include <mutex>

struct ServerRequest {
    String method; // GET or POST.
    String path; // Without the query part, decoded.
    String query;
    std::map<String, String> headers; // Names in lower case.
    Bytes body;
};

struct ServerReply {
    int status = 200;
    String contentType = "application/octet-stream";
    Bytes body;
    String location; // For redirects.

    static ServerReply text(std::string_view text, int status = 200);
};

// What a scripted trouble does to a request.
enum class Fault {
    Delay, // The answer comes late. In tests this is the application's time.
    HoldBack, // The answer comes with releaseAnswers().
    Drop, // The line is closed without an answer.
    Cut, // The line breaks in the middle of the answer.
    Status, // An HTTP error.
    Garbage, // Bytes that are no answer of ours.
};

struct Trouble {
    Fault fault;
    String at; // A path, or the method of a call; "" for any.
    int times = 1;
    double delayMs = 0;
    int status = 500;
};

// A small HTTP server on the loopback address, for tests and for the stand-in of the game server. Handlers
// run one at a time on the server's own thread and hold lock(); who shares values with them takes it too.
class HttpServer {
public:
    explicit HttpServer(int port = 0); // 0 takes a free one. Throws std::system_error when the port is taken.
    ~HttpServer();
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    int port() const;
    String address(std::string_view path = "") const; // "http://127.0.0.1:PORT" and the path.

    // For all paths that begin so; the longest beginning wins. What nobody serves is answered with 404.
    using Handler = std::function<ServerReply(const ServerRequest&)>;
    void serve(const String& path, Handler handler);
    void serveFolder(const String& path, const String& folder);
    // Remoting calls. The handler gets the record of a call and gives the result; it throws a RemotingFault
    // to answer with a fault.
    using CallHandler = std::function<Value(const String& service, const Value& record)>;
    void serveCalls(const String& path, CallHandler handler);

    void tellRequests(std::function<void(const ServerRequest&)> listener); // Each before it is answered.
    void expect(Trouble trouble); // The first fitting one applies, until its times are used up.
    void releaseAnswers();
    void refuse(bool refuses); // No connection is accepted, standing ones are closed.

    std::unique_lock<std::mutex> lock() const;
    int requestCount() const; // Since the start.
    int connectionCount() const; // Opened since the start.

private:
    struct State;
    std::unique_ptr<State> m_state;
};

struct RemotingFault {
    Value status;
};
