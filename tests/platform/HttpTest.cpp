/*
 * Puts requests to an HttpServer that lives in the fixture and checks what the reply handlers get:
 * body, status, progress, order, silence after cancelling and the time limit. The fixture installs
 * three paths, for an echo, a body of a wanted size and a redirect. Troubles are ordered with
 * server.expect() before the request that is to meet them. Replies come while the loop is turned,
 * so the tests wait with runLoopUntil() or step the loop and the clock by hand.
 */
#include "platform/net/Http.h"

#include "RunLoop.h"

#include "platform/app/Clock.h"
#include "platform/net/server/HttpServer.h"
#include "platform/value/Encoding.h"
#include <filesystem>
#include <fstream>

namespace {

class Http : public testing::Test {
protected:
    Http()
    {
        server.serve("/echo", [](const ServerRequest& request) {
            return ServerReply { .contentType = "text/plain", .body = request.body };
        });
        // The path ends with the wanted length: substr(6) skips "/size/", so "/size/3" gives
        // "xxx". std::stoul throws when no number follows.
        server.serve("/size/", [](const ServerRequest& request) {
            return ServerReply { .body = Bytes(std::stoul(request.path.substr(6)), 'x') };
        });
        // With a query, the decoded query itself is the target, so that a test can lead the client
        // to an address outside the server, even a file address.
        server.serve("/moved", [this](const ServerRequest& request) {
            const String target
                = request.query.empty() ? server.address("/size/3") : decodeComponent(request.query);
            return ServerReply { .status = 302, .location = target };
        });
    }

    // Makes a blocking call of httpSend(): the handler moves the reply into a local, and the loop
    // is turned until it is there. When none comes, the expectation fails and an empty reply is
    // returned.
    HttpReply send(HttpRequest request)
    {
        std::optional<HttpReply> result;
        httpSend(std::move(request), [&](HttpReply& reply) { result = std::move(reply); });
        EXPECT_TRUE(runLoopUntil([&] { return result.has_value(); }));
        return result.value_or(HttpReply());
    }

    HttpServer server;
};

}

TEST_F(Http, getsAndPosts)
{
    const HttpReply reply = send({ .address = server.address("/moved") });
    EXPECT_TRUE(reply.isOk);
    EXPECT_EQ(reply.text(), "xxx");

    String answer;
    httpPostForm(server.address("/echo"), Value::record({ { "a", "灯 &" } }),
        [&](HttpReply& posted) { answer = posted.text(); });
    EXPECT_TRUE(runLoopUntil([&] { return !answer.empty(); }));
    // The lamp sign is three bytes in UTF-8, E7 81 AF. The blank becomes %20 and not a plus, and
    // the ampersand is escaped since a bare one would divide two fields.
    EXPECT_EQ(answer, "a=%E7%81%AF%20%26");
}

TEST_F(Http, getsFilesOfAFolderButNothingAboveIt)
{
    // The port in the name keeps runs that go on at the same time out of each other's folder.
    const auto folder = std::filesystem::path(testing::TempDir()) / ("http-" + std::to_string(server.port()));
    std::filesystem::create_directories(folder / "open");
    // The file begins with the UTF-8 byte order mark, which text() is expected to drop.
    std::ofstream(folder / "open/a b.txt") << "\xEF\xBB\xBF"
                                              "inside";
    std::ofstream(folder / "secret.txt") << "outside";
    // The folder is served with and without a slash at its end, since a comparison of paths can go
    // wrong with either.
    for (const char* ending : { "open", "open/" }) {
        server.serveFolder("/files/", (folder / ending).string());
        EXPECT_EQ(send({ .address = server.address("/files/a%20b.txt?v=2") }).text(), "inside");
        // Decoded, this is "../secret.txt". The file does exist there, so the 404 comes from its
        // place and not from its absence.
        EXPECT_EQ(send({ .address = server.address("/files/%2e%2e/secret.txt") }).status, 404);
        EXPECT_EQ(send({ .address = server.address("/files/") }).status, 404);
    }
    std::filesystem::remove_all(folder);
}

TEST_F(Http, endsEachFailureOnceAndWithoutABody)
{
    server.expect({ .fault = Fault::Drop, .at = "/size/10" });
    server.expect({ .fault = Fault::Cut, .at = "/size/1000000" });
    server.expect({ .fault = Fault::Status, .at = "/size/12", .status = 503 });
    const HttpServer closed;
    const_cast<HttpServer&>(closed).refuse(true);
    // The status is 0 where no HTTP answer came at all. Otherwise it stays readable though the
    // request failed: 200 for a body that was cut or too long, 302 for a redirect to a file, which
    // is not followed.
    const struct {
        String address;
        int status;
    } cases[] = {
        { server.address("/size/10"), 0 },
        { server.address("/size/1000000"), 200 },
        { server.address("/size/12"), 503 },
        { server.address("/nothing"), 404 },
        { server.address("/size/3000001"), 200 }, // Above the limit.
        { server.address("/moved?file:///etc/hostname"), 302 },
        { closed.address(), 0 },
        { "file:///etc/hostname", 0 },
        { "http://", 0 },
        { "", 0 },
    };
    for (const auto& [address, status] : cases) {
        const HttpReply reply = send({ .address = address, .limit = 3'000'000 });
        EXPECT_FALSE(reply.isOk) << address;
        EXPECT_FALSE(reply.error.empty()) << address;
        EXPECT_TRUE(reply.body.empty()) << address;
        EXPECT_EQ(reply.status, status) << address;
    }
    // A body of exactly the limit still passes; one byte more failed above.
    EXPECT_EQ(
        send({ .address = server.address("/size/3000000"), .limit = 3'000'000 }).body.size(), 3'000'000u);
    // However a request ended, it must have given back its ticket and its timer.
    EXPECT_EQ(Loop::instance().openTickets(), 0u);
    EXPECT_EQ(Timer::liveCount(), 0u);
}

TEST_F(Http, tellsProgressUntilTheEnd)
{
    std::vector<double> loaded;
    double total = 0;
    const HttpReply reply
        = send({ .address = server.address("/size/9000000"), .progress = [&](double now, double all) {
                    loaded.push_back(now);
                    total = all;
                } });
    EXPECT_TRUE(reply.isOk);
    ASSERT_FALSE(loaded.empty());
    // Equal neighbours are allowed, and the last call need not name the full size; how often
    // progress is told is left open.
    EXPECT_TRUE(std::is_sorted(loaded.begin(), loaded.end()));
    EXPECT_LE(loaded.back(), 9e6);
    EXPECT_EQ(total, 9e6);
}

TEST_F(Http, runsInParallelAndFallsSilentWhenCancelled)
{
    // The three requests for /size/1 are held, while /size/2 gets through. Of the three, one is
    // cancelled by hand, one by its Scope, and the one whose handle is dropped goes on, which
    // makes the order "21".
    server.expect({ .fault = Fault::HoldBack, .at = "/size/1", .times = 3 });
    String order;
    const auto note = [&](HttpReply& reply) { order += std::to_string(reply.body.size()); };
    const auto cancelled = httpGet(server.address("/size/1"), note);
    httpGet(server.address("/size/1"), note);
    {
        Scope scope;
        scope.own(httpGet(server.address("/size/1"), note));
    }
    httpGet(server.address("/size/2"), note);
    EXPECT_TRUE(runLoopUntil([&] { return order == "2"; }));
    cancelled->cancel();
    EXPECT_FALSE(cancelled->isLive());
    server.releaseAnswers();
    // Cancelled requests have to close their tickets too. The delivery after this would bring out
    // a handler that still speaks.
    EXPECT_TRUE(runLoopUntil([&] { return Loop::instance().openTickets() == 0; }));
    Loop::instance().deliver();
    EXPECT_EQ(order, "21");
}

TEST_F(Http, keepsTheConnectionThroughAChainOfRequests)
{
    int left = 500;
    // The handler calls next by reference, so the function has to live until the last reply, which
    // the wait for left == 0 ensures.
    std::function<void()> next = [&] {
        httpGet(server.address("/size/20000"), [&](HttpReply& reply) {
            EXPECT_EQ(reply.body.size(), 20000u);
            if (--left > 0)
                next();
        });
    };
    next();
    EXPECT_TRUE(runLoopUntil([&] { return left == 0; }));
    EXPECT_EQ(server.connectionCount(), 1);
}

TEST_F(Http, givesUpAfterHalfAMinuteOfTheApplicationsTime)
{
    Clock::useTestTime(0);
    server.expect({ .fault = Fault::HoldBack });
    server.expect({ .fault = Fault::Delay, .delayMs = 20'000 });
    String errors;
    const auto note = [&](HttpReply& reply) { errors += reply.error + ";"; };
    httpGet(server.address("/size/1"), note);
    // In order, as the troubles are.
    EXPECT_TRUE(runLoopUntil([&] { return server.requestCount() == 1; }));
    httpGet(server.address("/size/2"), note);
    // Work under way is settled and delivered before the clock moves. The second delivery brings
    // what the timers have set off.
    const auto step = [](double ms) {
        EXPECT_TRUE(Loop::instance().settle(10'000));
        Loop::instance().deliver();
        Clock::advance(ms);
        Timer::fireDue();
        Loop::instance().deliver();
    };
    // The clock goes to 19 s, then to 21 s, past the delay of 20 s, and later to 31 s, past the
    // limit of 30 s. The steps of 0 deliver what became due.
    step(19'000);
    step(2'000);
    step(0);
    EXPECT_EQ(errors, ";"); // The late one came, the other one is still waited for.
    step(10'000);
    step(0);
    EXPECT_EQ(errors, ";no data for 30 seconds;");
    Clock::useRealTime();
}
