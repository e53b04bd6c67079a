/*
 * Runs the chat client against a real line server on the local machine and checks which events it
 * raises. Each event appends a word to one string, and hears() runs the loop until enough has
 * arrived, then compares and empties it. The client is a single shared object, so every test has
 * to leave it closed and without handlers.
 */
#include "game/view/panel/chat/socket/Server.h"

#include "platform/net/server/LineServer.h"
#include "tests/platform/RunLoop.h"

namespace {

class ChatServerTest : public testing::Test {
protected:
    ChatServerTest()
    {
        chat.on(ServerStatusEvent::CONNECT_SUCCESS, [this](Event&) { heard += "connected;"; });
        chat.on(ServerStatusEvent::CONNECT_CLOSE, [this](Event&) { heard += "closed;"; });
        chat.on(ServerStatusEvent::CONNECT_FAIL, [this](Event&) { heard += "failed;"; });
        chat.on(ServerEvent::RECEIVE_DATA, [this](Event& event) { heard += event.data["s"].toText() + ";"; });
    }
    ~ChatServerTest() override
    {
        // The handlers capture this fixture while the client outlives it, so they must be gone
        // before the next test.
        chat.closeGameServer();
        chat.offAll();
    }
    bool hears(std::string_view text)
    {
        // Waits for the length, then compares, so wrong text fails as well. When the wait runs
        // out, the string is kept for the failure message.
        return runLoopUntil([&] { return heard.size() >= text.size(); }) && std::exchange(heard, {}) == text;
    }

    // Answers each message with two in one piece, of which the second is cut within a character.
    LineServer server { [](LineServer& server, int connection, const String& line) {
        if (line == R"({"method":"bye"})") {
            server.close(connection);
            return;
        }
        // The blank line and the nonsense between the two messages must raise no event.
        const String text = "{\"s\":\"早\"}\r\n\r\nnonsense\r\n{\"s\":\"灯城\"}\r\n";
        server.send(connection, text.substr(0, text.size() - 7));
        server.send(connection, text.substr(text.size() - 7));
    } };
    Server& chat = Server::getInstance();
    String heard;
};

}

TEST_F(ChatServerTest, readsEachMessageWhole)
{
    // Sent without a connection, so no answer to it is expected later.
    chat.send(Value::record({ { "method", "early" } }));
    chat.connectGameServer("127.0.0.1", server.port());
    ASSERT_TRUE(hears("connected;")) << heard;
    chat.send(Value::record({ { "method", "heartbeat" } }));
    EXPECT_TRUE(hears("早;灯城;")) << heard;
    chat.send(Value::record({ { "method", "bye" } }));
    EXPECT_TRUE(hears("closed;")) << heard;
}

TEST_F(ChatServerTest, closesWithoutAWord)
{
    chat.connectGameServer("127.0.0.1", server.port());
    ASSERT_TRUE(hears("connected;")) << heard;
    chat.closeGameServer();
    EXPECT_FALSE(chat.getConnected());
    // Gives a late event the chance to arrive: a close asked for by the client itself must raise
    // nothing.
    Loop::instance().wait(20);
    Loop::instance().deliver();
    EXPECT_EQ(heard, "");
}
