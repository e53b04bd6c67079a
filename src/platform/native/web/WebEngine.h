#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

// The newest picture of a page: four bytes a pixel (red, green, blue, alpha), opaque, rows from the top.
// It holds until the next poll() of its engine.
struct WebPicture {
    const std::uint8_t* pixels = nullptr;
    int width = 0, height = 0;
    std::uint64_t count = 0; // Grows with each new picture; 0: nothing has been drawn yet.
    // What differs from the picture with the count before this one.
    int changedX = 0, changedY = 0, changedWidth = 0, changedHeight = 0;
};

// Keys that type no character. A letter pressed with Control is its lower-case ASCII code: WebKey('c').
enum class WebKey : std::uint32_t {
    Backspace = 0xff08,
    Tab = 0xff09,
    Enter = 0xff0d,
    Escape = 0xff1b,
    Home = 0xff50,
    Left = 0xff51,
    Up = 0xff52,
    Right = 0xff53,
    Down = 0xff54,
    PageUp = 0xff55,
    PageDown = 0xff56,
    End = 0xff57,
    Delete = 0xffff,
};

struct WebModifiers {
    bool shift = false;
    bool control = false;
};

enum class WebStart {
    Started,
    NoEngine, // Helper program or display missing.
    RefusedAddress, // Not http or https.
};

enum class WebFailure {
    Page, // The page could not be loaded; the engine lives on.
    NoEngine, // The engine's libraries are missing: the same as WebStart::NoEngine, found out later.
    Ended, // The page crashed or answered no more, and its processes are gone.
};

// A web page drawn by an engine in a process of its own, so that no page can take the game down.
// Points are pixels of the picture. Notices come from within poll() only; each of them may destroy the
// engine.
class WebEngine final {
public:
    struct Options {
        std::string address;
        int width = 0, height = 0;
        double scale = 1; // Pixels for each of the page's own lengths.
        std::string program; // The helper; empty: "lanternward-web" beside the running program.
        int answerLimitMs = 10'000; // A page that gives no sign of life for so long is ended.
    };
    struct Notices {
        std::function<void()> completed; // After every load.
        std::function<void(const std::string& address)> locationChanged;
        std::function<void(WebFailure)> failed;
    };

    WebEngine(Options options, Notices notices);
    ~WebEngine();

    [[nodiscard]] WebStart start(); // Once. Loading begins here.
    bool isRunning() const;

    void poll(); // Once a pass of the loop; never blocks.
    int descriptor() const; // Readable when poll() has something to do; -1 when not running.

    const std::string& address() const; // Of the present page.
    WebPicture picture() const;
    void resize(
        int width, int height, double scale); // The old picture holds until the first one of the new size.

    void press(double x, double y);
    void move(double x, double y);
    void release(double x, double y);
    void scroll(double x, double y, double notchesRight, double notchesDown);
    void key(WebKey key, bool isPressed, WebModifiers modifiers = {});
    void text(std::string_view typed); // UTF-8, as typed or confirmed by an input method.

private:
    class Session;
    std::shared_ptr<Session> m_session;
};
