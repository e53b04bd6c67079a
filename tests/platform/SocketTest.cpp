/*
 * Runs a socket against a line server in the same process and compares what it tells with an exact
 * text, then tests the splitting of bytes into lines on its own. Event types, each with a
 * semicolon, and received data go into one shared log, so a comparison covers their order too. The
 * server echoes a line, says goodbye or breaks the connection, depending on the line. Answers come
 * in while the run loop turns, so an exchange is a write followed by a wait. The last test looks
 * at what a started program inherits.
 */
#include "platform/net/Socket.h"

#include "RunLoop.h"
#include "TestFolders.h"
#include "platform/app/Clock.h"
#include "platform/file/WholeFile.h"
#include "platform/native/System.h"
#include "platform/net/LineReader.h"
#include "platform/net/server/LineServer.h"

namespace {

class SocketTest : public testing::Test {
protected:
    SocketTest()
    {
        for (const char* type : { Socket::kConnected, Socket::kClosed, Socket::kError })
            socket->on(type, [this](Event& event) { log += event.type + ";"; });
        socket->on(Socket::kData, [this](Event&) { log += textOf(socket->readAll()); });
    }
    // Waits for the length first, then takes the log out and compares it, so the next wait begins
    // with an empty log. If the wait itself fails, the exchange is skipped and the log keeps what
    // has come.
    bool waitForLog(std::string_view text)
    {
        return runLoopUntil([&] { return log.size() >= text.size(); }) && std::exchange(log, {}) == text;
    }

    LineServer server { [](LineServer& server, int connection, const String& line) {
        if (line == "bye") {
            // Sent without a line end, so the client has to hand on bytes that no line end follows
            // before it tells of the closing.
            server.send(connection, "last words");
            server.close(connection);
        } else if (line == "break") {
            server.close(connection, LineServer::Ending::Break);
        } else {
            server.sendLine(connection, line);
        }
    } };
    Ref<Socket> socket = make<Socket>();
    String log;
};

}

TEST_F(SocketTest, talksAndTellsTheEndAfterTheLastBytes)
{
    // Were this kept for later, its echo would stand in the log before the lamp sign and fail that
    // comparison.
    socket->write("lost, as nobody listens yet\r\n");
    socket->connect("127.0.0.1", server.port());
    EXPECT_FALSE(socket->isConnected());
    EXPECT_TRUE(waitForLog("connected;")) << log;
    EXPECT_TRUE(socket->isConnected());
    socket->write("灯\r\n");
    EXPECT_TRUE(waitForLog("灯\r\n")) << log;
    socket->write("bye\r\n");
    EXPECT_TRUE(waitForLog("last wordsclosed;")) << log;
    EXPECT_FALSE(socket->isConnected());

    socket->connect("localhost", server.port());
    EXPECT_TRUE(waitForLog("connected;")) << log;
    socket->write("break\r\n");
    EXPECT_TRUE(waitForLog("error;")) << log;
}

TEST_F(SocketTest, isSilentAboutItsOwnClosing)
{
    // The second call replaces the first attempt, so just one "connected;" may come. Further down,
    // a "closed;" or the echo of "a" would stand before the awaited text and fail it.
    socket->connect("127.0.0.1", server.port());
    socket->connect("127.0.0.1", server.port());
    EXPECT_TRUE(waitForLog("connected;")) << log;
    socket->write("a\r\n");
    socket->close();
    socket->close();
    socket->connect("127.0.0.1", server.port());
    EXPECT_TRUE(waitForLog("connected;")) << log;
    socket->write("b\r\n");
    EXPECT_TRUE(waitForLog("b\r\n")) << log;
}

TEST_F(SocketTest, tellsAFailedAttempt)
{
    const int port = LineServer([](auto&, int, const String&) {}).port(); // Gone by now.
    socket->connect("127.0.0.1", port);
    EXPECT_TRUE(waitForLog("error;")) << log;
    EXPECT_EQ(Timer::liveCount(), 0u);
}

TEST_F(SocketTest, givesUpAnAttemptAfter20Seconds)
{
    // The test time has to be set before connecting, so that the limit counts from 0: at 19'999 ms
    // nothing is told, at 20'000 the error is.
    Clock::useTestTime(0);
    socket->connect("127.0.0.1", server.port());
    Clock::advance(19'999);
    Timer::fireDue();
    EXPECT_EQ(log, "");
    Clock::advance(1);
    Timer::fireDue();
    EXPECT_EQ(log, "error;");
    Clock::useRealTime();
    // What the attempt comes to now is no longer told.
    EXPECT_TRUE(runLoopUntil([] { return Loop::instance().openTickets() == 0; }));
    Loop::instance().deliver();
    EXPECT_EQ(log, "error;");
}

TEST_F(SocketTest, carriesMoreThanTheBuffersHold)
{
    String text;
    // The 23 letters repeat out of step with blocks whose size is a power of two, so a block lost
    // from the last line would show. Twelve lines of 900'002 bytes make 10'800'024 in all.
    for (int index = 0; index < 900'000; ++index)
        text += static_cast<char>('a' + index % 23);
    socket->connect("127.0.0.1", server.port());
    EXPECT_TRUE(waitForLog("connected;"));
    for (int part = 0; part < 12; ++part)
        socket->write(text + "\r\n");
    EXPECT_TRUE(runLoopUntil([&] { return log.size() == 12 * (text.size() + 2); }));
    EXPECT_TRUE(log.ends_with(text + "\r\n"));
}

TEST(LineReader, holdsPartsUntilTheirLineIsWhole)
{
    // Only "\r\n" ends a line, empty lines are passed over, and "rest" stays inside the reader. A
    // piece size of 1 cuts through the three bytes of the sign and between "\r" and "\n".
    const String text = "灯\r\n\r\na\nb\rc\r\n\r\nend\r\nrest";
    for (size_t size = 1; size <= text.size(); ++size) {
        LineReader reader;
        String lines;
        for (size_t place = 0; place < text.size(); place += size) {
            reader.add(bytesOf(text.substr(place, size)));
            while (const auto line = reader.next())
                lines += *line + "|";
        }
        EXPECT_EQ(lines, "灯|a\nb\rc|end|") << size;
    }
}

TEST(LineReader, refusesAnEndlessLine)
{
    const String part(1 << 18, 'x');
    LineReader reader;
    int added = 0;
    for (; !reader.isOverlong() && added < 100; ++added) {
        reader.add(bytesOf(part));
        EXPECT_FALSE(reader.next());
    }
    // Four parts are 1'048'576 bytes and still accepted, the fifth makes 1'310'720 and is too
    // many. A line end that comes afterwards does not revive the reader.
    EXPECT_EQ(added, 5);
    reader.add(bytesOf("\r\nnext\r\n"));
    EXPECT_FALSE(reader.next());
}

TEST_F(SocketTest, aBrowserHoldsNoLineOpen)
{
    socket->connect("127.0.0.1", server.port());
    ASSERT_TRUE(waitForLog("connected;")) << log;
    const TestFolders folders;
    const auto browser = folders.path() / "xdg-open", report = folders.path() / "report";
    // Stands in for the browser starter, as its folder comes first in PATH. It lists the targets
    // of its open descriptors above 2, and renames the list when finished, so the report never
    // appears half written.
    ASSERT_TRUE(writeWholeFile(browser, bytesOf(R"(#!/bin/sh
cd "${0%/*}"
for file in /proc/$$/fd/*; do [ "${file##*/}" -le 2 ] || readlink "$file"; done >open
mv open report)")));
    std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
    const String path = std::getenv("PATH");
    ::setenv("PATH", (folders.path().string() + ":" + path).c_str(), 1);
    openInBrowser("http://127.0.0.1/");
    ::setenv("PATH", path.c_str(), 1);
    EXPECT_TRUE(runLoopUntil([&] { return std::filesystem::exists(report); }));
    EXPECT_THAT(
        String(textOf(readWholeFile(report).value_or(Bytes()))), testing::Not(testing::HasSubstr("socket")));
}
