/*
 * Checks remote calls first as bytes and then over a real local server. The RemotingMessage tests
 * compare written messages with fixed bytes and read the older form of values. The Remoting
 * fixture starts an HttpServer, connects a RemotingConnection to it and appends each result, fault
 * and status to one log. A test makes its calls and then lets waitForLog run the loop until the
 * log has the expected length, so the texts must match in content and order.
 */
#include "platform/net/Remoting.h"

#include "RunLoop.h"
#include "platform/net/Http.h"
#include "platform/net/RemotingMessage.h"
#include "platform/net/server/HttpServer.h"
#include "platform/value/Json.h"

namespace {

// Takes a string_view because the messages contain zero bytes, at which a plain C string would
// end.
Bytes fromText(std::string_view text) { return Bytes(text.begin(), text.end()); }

}

TEST(RemotingMessage, hasThePublishedForm)
{
    using namespace std::string_view_literals;
    const auto request = writeRemotingRequest({ "http_api", "/1", Value::record({ { "a", 5 } }) });
    // The escapes are octal: \10 is 8, the length of http_api, and \16 is 14, the number of bytes
    // that follow the length.
    EXPECT_EQ(request, fromText("\0\3\0\0\0\1\0\10http_api\0\2/1\0\0\0\16\12\0\0\0\1\21\12\13\1\3a\4\5\1"sv));
    const auto read = readRemotingRequests(*request);
    ASSERT_TRUE(read && read->size() == 1);
    EXPECT_EQ(read->front().target, "http_api");
    EXPECT_EQ(read->front().answerTarget, "/1");
    EXPECT_EQ(writeJson(read->front().body), R"({"a":5})");
    EXPECT_EQ(writeRemotingAnswer({ "/1/onResult", "null", true }),
        fromText("\0\3\0\0\0\1\0\13/1/onResult\0\4null\0\0\0\2\21\3"sv));
}

TEST(RemotingMessage, readsTheOlderFormOfValues)
{
    using namespace std::string_view_literals;
    // The row with the key 5 splits its literal, since \1 directly before a 5 would be read as the
    // single escape \15.
    const struct {
        std::string_view body;
        const char* json;
    } cases[] = {
        { "\0\x3F\xE0\0\0\0\0\0\0"sv, "0.5" },
        { "\1\1"sv, "true" },
        { "\2\0\2ab"sv, R"("ab")" },
        { "\x0C\0\0\0\2ab"sv, R"("ab")" },
        { "\5"sv, "null" },
        { "\6"sv, "null" },
        { "\3\0\1a\1\0\0\1b\5\0\0\x09"sv, R"({"a":false,"b":null})" },
        { "\x10\0\1C\0\1a\1\1\0\0\x09"sv, R"({"a":true})" },
        { "\x08\0\0\0\1\0\1"
          "5\1\1\0\0\x09"sv,
            R"({"5":true})" },
        { "\x0A\0\0\0\2\x0A\0\0\0\0\7\0\1"sv, "[[],[]]" },
        { "\x0A\0\0\0\1\7\0\0"sv, "[null]" },
        { "\x0B\0\0\0\0\0\0\0\0\0\0"sv, "0" },
        { "\x0A\0\0\0\2\x11\4\5\1\1"sv, "[5,true]" },
    };
    for (const auto& [body, json] : cases) {
        // One header ahead, and a length that isn't known.
        Bytes bytes = fromText("\0\0\0\1\0\1H\0\0\0\0\2\1\1\0\1\0\1t\0\0\xFF\xFF\xFF\xFF"sv);
        const Bytes tail = fromText(body);
        bytes.insert(bytes.end(), tail.begin(), tail.end());
        const auto messages = readRemotingAnswers(bytes);
        ASSERT_TRUE(messages && messages->size() == 1) << json;
        EXPECT_EQ(writeJson(messages->front().body), json);
        // No beginning of a message may pass for a whole one, not even the empty one. With the
        // length unknown, the reader has to notice the cut from the contents.
        for (size_t size = 0; size < bytes.size(); ++size)
            EXPECT_FALSE(readRemotingAnswers(ByteView(bytes).first(size))) << json << " cut at " << size;
    }
}

namespace {

class Remoting : public testing::Test {
protected:
    Remoting()
    {
        server.serveCalls("/gateway/", [](const String& service, const Value& record) {
            // A thrown RemotingFault reaches the caller's fault handler with its record; other
            // methods come back in "echo".
            if (record["method"] == "refuse")
                throw RemotingFault { Value::record({ { "code", 7 } }) };
            return Value::record({ { "service", service }, { "echo", record["method"] } });
        });
        connection->connect(server.address("/gateway/?v=1.4.0"));
        // A failed connection has no request, so its line ends with an empty method, as in "status
        // connection failed ;".
        connection->on(RemotingConnection::kStatus, [this](Event& event) {
            log += "status " + event.data["code"].toText() + " " + event.data["request"]["method"].toText()
                + ";";
            lastFailed = event.data["request"];
        });
    }
    void call(const Value& record)
    {
        connection->call(
            "http_api", record, [this](const Value& result) { log += "result " + writeJson(result) + ";"; },
            [this](const Value& fault) { log += "fault " + writeJson(fault) + ";"; });
    }
    bool waitForLog(std::string_view text)
    {
        // Clears what came before, so anything logged during call or connect itself would be lost.
        // The tests count on results and failures arriving from the run loop. A longer or
        // different log ends the wait and gives false.
        log.clear();
        return runLoopUntil([&] { return log.size() >= text.size(); }) && log == text;
    }

    // Declared before the connection, so it is still there when the connection is destroyed.
    HttpServer server;
    Ref<RemotingConnection> connection = make<RemotingConnection>();
    String log;
    Value lastFailed;
};

}

TEST_F(Remoting, bringsEachAnswerToItsHandler)
{
    call(Value::record({ { "method", "sys.login" } }));
    EXPECT_TRUE(waitForLog(R"(result {"service":"http_api","echo":"sys.login"};)")) << log;
    call(Value::record({ { "method", "refuse" } }));
    EXPECT_TRUE(waitForLog(R"(fault {"code":7};)")) << log;

    // The answer to "slow" is held while "fast" goes through, which shows that answers are matched
    // to their calls and not to the order of sending.
    server.expect({ .fault = Fault::HoldBack, .at = "slow" });
    call(Value::record({ { "method", "slow" } }));
    call(Value::record({ { "method", "fast" } }));
    EXPECT_TRUE(waitForLog(R"(result {"service":"http_api","echo":"fast"};)")) << log;
    server.releaseAnswers();
    EXPECT_TRUE(waitForLog(R"(result {"service":"http_api","echo":"slow"};)")) << log;
}

TEST_F(Remoting, takesNoCallOfAForeignPage)
{
    // A browser lets a page post text/plain to another site without asking that site first, but
    // not application/x-amf. Refusing the first therefore keeps out calls from pages elsewhere.
    for (const auto& [type, status] : { std::pair("text/plain", 415), { "application/x-amf", 200 } }) {
        HttpRequest request { .address = server.address("/gateway/"), .contentType = type };
        request.body = *writeRemotingRequest({ "http_api", "/1", Value::record() });
        int answered = 0;
        httpSend(std::move(request), [&](HttpReply& reply) { answered = reply.status; });
        EXPECT_TRUE(runLoopUntil([&] { return answered != 0; }));
        EXPECT_EQ(answered, status) << type;
    }
}

TEST_F(Remoting, tellsAFailedCallOnceWithItsRecord)
{
    for (const Fault fault : { Fault::Status, Fault::Drop, Fault::Cut, Fault::Garbage }) {
        server.expect({ .fault = fault });
        const Value record = Value::record({ { "method", "m" } });
        call(record);
        EXPECT_TRUE(waitForLog("status call failed m;")) << log;
        // The same record, not an equal copy, so that the caller can recognise its call.
        EXPECT_TRUE(lastFailed.isSame(record));
    }
    const Value ring = Value::record({ { "method", "ring" } });
    // A record that contains itself can't be written out; it must fail like any other call instead
    // of running without end.
    ring.set("self", ring);
    call(ring);
    EXPECT_TRUE(waitForLog("status call failed ring;")) << log;
    // Undoes the circle, so that the record no longer holds itself.
    ring.clear();
    connection->connect("ftp://127.0.0.1/");
    EXPECT_TRUE(waitForLog("status connection failed ;")) << log;
}

TEST_F(Remoting, dropsWhatIsPendingWhenClosed)
{
    server.expect({ .fault = Fault::HoldBack, .times = 2 });
    call(Value::record({ { "method", "a" } }));
    call(Value::record({ { "method", "b" } }));
    // Both requests must have reached the server before close, or there would be no held answers
    // to let go.
    EXPECT_TRUE(runLoopUntil([&] { return server.requestCount() == 2; }));
    connection->close();
    server.releaseAnswers();
    call(Value::record({ { "method", "unconnected" } }));
    connection->connect(server.address("/gateway/"));
    call(Value::record({ { "method", "c" } }));
    // The exact match shows that neither the released answers to "a" and "b" nor the call made
    // while closed leave a trace.
    EXPECT_TRUE(waitForLog(R"(result {"service":"http_api","echo":"c"};)")) << log;
}

TEST_F(Remoting, mayEndInsideItsOwnHandler)
{
    connection->call("http_api", Value::record(), [this](const Value&) {
        // Gives up the fixture's reference while the connection is still calling this handler. The
        // next line uses the captured this, so the handler must stay alive until it returns.
        connection = nullptr;
        log = "gone";
    });
    EXPECT_TRUE(runLoopUntil([&] { return log == "gone"; }));
}
