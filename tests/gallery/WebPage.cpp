/*
 * Shows a notice page in a web view, served by a small HTTP server that runs on a thread of its
 * own within this process. When a recorder is active, it is set aside while the view is made, and
 * the builder then waits for the page to load and be drawn.
 */
#include "gallery/Gallery.h"

#include "platform/app/Recorder.h"
#include "platform/native/WebView.h"

#include <chrono>
#include <httplib.h>
#include <thread>

namespace {

using namespace std::chrono_literals;

// The game's notice, from a server of our own.
class Notice {
public:
    // Binding comes before the thread starts, so the port is known and address() can be used as
    // soon as the constructor returns.
    Notice()
    {
        m_server.set_mount_point("/", LANTERNWARD_PAGES);
        m_port = m_server.bind_to_any_port("127.0.0.1");
        m_thread = std::thread([this] { m_server.listen_after_bind(); });
    }
    // The thread sits in the listening call until the server stops, so joining it first would wait
    // forever. A thread that is not joined would end the program when destroyed.
    ~Notice()
    {
        m_server.stop();
        m_thread.join();
    }
    String address() const { return "http://127.0.0.1:" + std::to_string(m_port) + "/notice/index.html"; }

private:
    httplib::Server m_server;
    int m_port;
    std::thread m_thread;
};

// Captures have no real time, so they wait here until the page has been drawn.
void waitForPicture(WebView& view)
{
    bool isLoaded = false;
    view.on(WebView::kCompleted, [&isLoaded](Event&) { isLoaded = true; });
    const auto end = std::chrono::steady_clock::now() + 20s;
    // Before the page has loaded, isLoaded adds 0 and the loop runs on. After that it adds 1 per
    // round, which gives 50 more polls at least 10 ms apart. The deadline of 20 seconds ends the
    // wait if the page doesn't load.
    for (int drawings = 0; drawings < 50 && std::chrono::steady_clock::now() < end; drawings += isLoaded) {
        std::this_thread::sleep_for(10ms);
        WebView::pollAll();
    }
    // The handler refers to a local variable, so it has to go before this function returns.
    view.off(WebView::kCompleted);
}

const GalleryPage page("web", [](Container& root) {
    // Being static, the server starts with the first showing of the page and serves later ones
    // too.
    static const Notice notice;
    NativeLayer& layer = NativeLayer::instance();
    root.on("removed", [](Event&) { NativeLayer::instance().clear(); });
    Recorder* const recorder = Recorder::current();
    Recorder::setCurrent(nullptr); // Else nothing would be loaded.
    const auto view
        = make<WebView>(notice.address(), Rect { 20, 20, layer.width() - 40, layer.height() - 40 });
    Recorder::setCurrent(recorder);
    layer.root().addChild(view);
    if (recorder)
        waitForPicture(*view);
});

}
