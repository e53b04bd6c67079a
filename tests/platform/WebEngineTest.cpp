/*
 * Runs the web engine against pages that an HTTP server inside the test hands out on 127.0.0.1.
 * open() builds an engine whose notices count completed loads and collect addresses and failures.
 * Tests then wait with until(), which keeps calling the engine's poll() until a condition holds or
 * 30 seconds are over. Pages report back through what the test can see: the colour of a pixel, the
 * fragment of the address or a request to the server. The server answers on a thread of its own.
 */
#include "platform/native/web/WebEngine.h"
#include "TestDisplay.h"
#include "TestFolders.h"
#include "platform/app/Log.h"
#include "platform/native/web/WebChannel.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <fcntl.h>
#include <fstream>
#include <httplib.h>
#include <mutex>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

class WebEngineTest : public testing::Test {
protected:
    WebEngineTest()
    {
        // Made by the first test and kept for all later ones of this process.
        static TestDisplay display;
        m_pages.set_default_headers({ { "Cache-Control", "no-store" } });
        m_port = m_pages.bind_to_any_port("127.0.0.1");
        // The port is bound before the thread starts, so address() can use it at once.
        m_server = std::thread([this] { m_pages.listen_after_bind(); });
    }
    ~WebEngineTest() override
    {
        // The engine goes first, since its notices write into this fixture and its pages come from
        // the server. stop() has to come before join(), which would otherwise wait for a thread
        // that goes on listening.
        m_engine.reset();
        m_pages.stop();
        m_server.join();
    }

    void serve(const std::string& path, const std::string& body)
    {
        m_pages.Get(path, [body](const httplib::Request&, httplib::Response& response) {
            response.set_content("<!doctype html><meta charset=utf-8>" + body, "text/html");
        });
    }
    std::string address(const std::string& path) const
    {
        return "http://127.0.0.1:" + std::to_string(m_port) + path;
    }

    WebStart open(const std::string& pageAddress, const std::string& program = {}, int answerLimitMs = 10'000)
    {
        m_engine = std::make_unique<WebEngine>(WebEngine::Options { .address = pageAddress,
                                                   .width = 200,
                                                   .height = 100,
                                                   .program = program,
                                                   .answerLimitMs = answerLimitMs },
            WebEngine::Notices { .completed = [this] { ++m_completed; },
                .locationChanged = [this](const std::string& to) { m_locations.push_back(to); },
                .failed = [this](WebFailure failure) { m_failures.push_back(failure); } });
        return m_engine->start();
    }

    // Polls whenever the engine has something to say.
    template <class Condition> bool until(Condition isMet)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (!isMet()) {
            if (std::chrono::steady_clock::now() > end)
                return false;
            // poll() ignores a descriptor of -1 and just waits out the 20 ms. That limit also
            // brings conditions that change elsewhere, such as on the server's thread, up for
            // another look.
            pollfd line { m_engine ? m_engine->descriptor() : -1, POLLIN, 0 };
            ::poll(&line, 1, 20);
            // Asked anew in each round, because a notice may destroy the engine during its own
            // poll().
            if (m_engine)
                m_engine->poll();
        }
        return true;
    }

    std::uint32_t colourAt(int x, int y) const
    {
        const WebPicture picture = m_engine->picture();
        if (!picture.pixels || x >= picture.width || y >= picture.height)
            return 0;
        // Four bytes a pixel with red first and no gaps between rows: 20 40 80 reads as 0x204080.
        // The 0 above stands for no picture or a point outside it, so tests should wait for
        // colours other than black.
        const std::uint8_t* pixel
            = picture.pixels + (std::size_t(y) * std::size_t(picture.width) + std::size_t(x)) * 4;
        return std::uint32_t(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
    }

    httplib::Server m_pages;
    int m_port = 0;
    std::thread m_server;
    std::unique_ptr<WebEngine> m_engine;
    int m_completed = 0;
    std::vector<std::string> m_locations;
    std::vector<WebFailure> m_failures;
};

}

TEST_F(WebEngineTest, showsThePageAndFollowsItsLinks)
{
    serve("/one", "<body style='background:#204080'><a href=/two style='position:fixed;inset:0'></a>");
    serve("/two", "<body style='background:#c03010'>");
    ASSERT_EQ(open(address("/one")), WebStart::Started);
    // Waits for the notice and the pixel together, so neither has to come first. (199, 99) is the
    // last pixel of the 200 x 100 picture. The link covers the whole page, so a press anywhere
    // hits it.
    ASSERT_TRUE(until([&] { return m_completed == 1 && colourAt(199, 99) == 0x204080; }));
    EXPECT_TRUE(m_locations.empty());

    m_engine->press(100, 50);
    m_engine->release(100, 50);
    ASSERT_TRUE(until([&] { return m_completed == 2 && colourAt(0, 0) == 0xc03010; }));
    EXPECT_EQ(m_locations, std::vector { address("/two") });
    EXPECT_EQ(m_engine->address(), address("/two"));

    m_engine->resize(300, 150, 1);
    EXPECT_EQ(colourAt(199, 99), 0xc03010u); // The old picture stays until there is a new one.
    // This point lies outside the old picture, so colourAt() gives 0 until the larger one has
    // come.
    EXPECT_TRUE(until([&] { return colourAt(299, 149) == 0xc03010; }));
    EXPECT_TRUE(m_failures.empty());
}

TEST_F(WebEngineTest, asksNoProxyForPagesOfThisMachine)
{
    ::setenv("http_proxy", "http://127.0.0.1:9", 1); // Nobody is there.
    serve("/", "");
    // The variable has to stand while the engine starts; it is taken away right after, so that
    // later tests do not meet it.
    EXPECT_EQ(open(address("/")), WebStart::Started);
    ::unsetenv("http_proxy");
    EXPECT_TRUE(until([&] { return m_completed == 1 || !m_failures.empty(); }));
    EXPECT_TRUE(m_failures.empty());
}

TEST_F(WebEngineTest, saysWhenItRunsWithoutASandbox)
{
    const TestFolders folders;
    const std::filesystem::path helper = folders.path() / "helper";
    // The script runs the real program from beside the test's own, but with a PATH in which
    // nothing is found. The path is written in quotes, which the shell takes off again. The
    // unnamed stream closes with this statement, as a file still open for writing could not be
    // run.
    std::ofstream(helper)
        << "#!/bin/sh\nPATH=/nowhere exec "
        << std::filesystem::read_symlink("/proc/self/exe").replace_filename("lanternward-web");
    std::filesystem::permissions(helper, std::filesystem::perms::owner_all);
    serve("/", "");
    LogCapture::begin();
    EXPECT_EQ(open(address("/"), helper), WebStart::Started);
    EXPECT_TRUE(until([&] { return m_completed == 1; }));
    LogCapture::end();
    EXPECT_THAT(LogCapture::text(), testing::HasSubstr("web: pages run without a sandbox"));
}

TEST_F(WebEngineTest, takesTypedTextAndKeys)
{
    serve("/form",
        "<form action=/sent><input name=name style='position:fixed;inset:0' "
        "onfocus='location.hash=\"focused\"'></form>");
    std::mutex mutex;
    std::string name;
    m_pages.Get("/sent", [&](const httplib::Request& request, httplib::Response&) {
        // The handler runs on a thread of the server while until() reads the name on the test's,
        // so both take the lock.
        const std::lock_guard lock(mutex);
        name = request.get_param_value("name");
    });
    ASSERT_EQ(open(address("/form")), WebStart::Started);
    ASSERT_TRUE(until([&] { return m_completed == 1; }));

    m_engine->press(100, 50);
    m_engine->release(100, 50);
    // Typing has to wait for the focus, which the page shows in its fragment. Backspace then takes
    // the x away and Enter sends the form with 李白.
    ASSERT_TRUE(until([&] { return m_engine->address() == address("/form#focused"); }));
    m_engine->text("李白x");
    for (const WebKey key : { WebKey::Backspace, WebKey::Enter }) {
        m_engine->key(key, true);
        m_engine->key(key, false);
    }
    EXPECT_TRUE(until([&] {
        const std::lock_guard lock(mutex);
        return name == "李白";
    }));
}

TEST_F(WebEngineTest, endsAPageThatAnswersNoMore)
{
    serve("/endless", "<script>for (;;);</script>");
    // The script gives nothing back, so the engine has to end the page once 500 ms pass without an
    // answer.
    ASSERT_EQ(open(address("/endless"), {}, 500), WebStart::Started);
    ASSERT_TRUE(until([&] { return !m_failures.empty(); }));
    EXPECT_EQ(m_failures, std::vector { WebFailure::Ended });
    EXPECT_FALSE(m_engine->isRunning());
}

TEST_F(WebEngineTest, mayBeDestroyedByItsOwnNotice)
{
    serve("/", "");
    // The notice destroys the engine, and the closure it is running in, while the engine is still
    // calling it. The engine must not touch its members after that call.
    m_engine = std::make_unique<WebEngine>(
        WebEngine::Options { .address = address("/"), .width = 20, .height = 20 },
        WebEngine::Notices { .completed = [this] { m_engine.reset(); } });
    ASSERT_EQ(m_engine->start(), WebStart::Started);
    EXPECT_TRUE(until([&] { return !m_engine; }));
}

TEST_F(WebEngineTest, neverLeavesTheWeb)
{
    for (const char* refused :
        { "", "file:///etc/passwd", "javascript:alert(1)", "data:text/html,x", "http://", "https:///path",
            "http://host/a b", "http://host/\n", " http://host/", "ftp://host/" })
        EXPECT_EQ(open(refused), WebStart::RefusedAddress) << refused;
    EXPECT_TRUE(isWebAddress("HTTPS://host/路径?a=b"));

    // The address itself is allowed and the redirect is not, so the rule has to hold for later
    // steps of a load too: one failure and no completed page.
    m_pages.Get("/redirected", [](const httplib::Request&, httplib::Response& response) {
        response.set_redirect("file:///etc/passwd");
    });
    ASSERT_EQ(open(address("/redirected")), WebStart::Started);
    EXPECT_TRUE(until([&] { return m_failures.size() == 1; }));
    EXPECT_EQ(m_completed, 0);

    serve("/local",
        "<body style='background:#204080'><a href=file:///etc/passwd style='position:fixed;inset:0'></a>"
        "<img src=file:///usr/share/pixmaps/debian-logo.png onerror='location.hash=\"refused\"'>");
    ASSERT_EQ(open(address("/local")), WebStart::Started);
    // The image's onerror writes the fragment, which makes the refused load visible in address().
    // m_completed counts over all engines of a test and is 1 here because the redirected page did
    // not complete.
    ASSERT_TRUE(until([&] { return m_engine->address() == address("/local#refused") && m_completed == 1; }));
}

TEST_F(WebEngineTest, tellsWhenThereIsNoEngine)
{
    EXPECT_EQ(open(address("/"), "/nowhere/lanternward-web"), WebStart::NoEngine);

    // This program can be started but ends without an answer, which start() cannot know yet. The
    // failure follows as a notice, and as NoEngine rather than Ended.
    ASSERT_EQ(open(address("/"), "/bin/false"), WebStart::Started); // As with missing libraries.
    ASSERT_TRUE(until([&] { return !m_failures.empty(); }));
    EXPECT_EQ(m_failures, std::vector { WebFailure::NoEngine });
}
