#pragma once

#include "platform/app/Application.h"
#include "platform/app/Recorder.h"
#include "platform/display/Bitmap.h"
#include "platform/display/Stage.h"
#include "platform/file/FilePath.h"

#include <filesystem>
#include <iosfwd>

struct TestAppOptions {
    double nowMs = 1'600'000'000'000; // Sunday, 2020-09-13, 12:26:40 in UTC.
    const char* timeZone = "UTC0";
    Point windowSize { 640, 960 };
    Point screenSize { 1920, 1080 };
    String platformCode = "LNX";
    String systemName = "Linux";
    bool hasMultiTouch = false;
    std::filesystem::path
        storage; // To start again with what an earlier one stored. Empty: a folder for this test.
    std::filesystem::path application; // Empty: where the program lies.
};

// The whole application without window, GPU, sound device and system clock. A test steps it, touches it and
// looks at what came of it; the same inputs give the same run. One at a time.
class TestApp final : private Host {
public:
    explicit TestApp(TestAppOptions options = {});
    ~TestApp() override; // Ends the tree, its tweens and all timers.

    static constexpr double kFrameSeconds = 1.0 / 30;

    // Waits until everything asked in earlier steps has answered or is held back on purpose, delivers the
    // answers in the order of asking, and runs one pass with one frame event.
    void step(double seconds = kFrameSeconds);
    void run(double seconds); // As many frames as it takes.
    bool runUntil(
        const std::function<bool()>& condition, double maxSeconds = 30); // Answers whether it came true.

    // A stage that runs, as large as the window. Its root is made in the next step.
    Stage& startStage(Stage::RootFactory factory = {});

    // Input; it arrives in the next step. Points are in stage units, or window pixels without a stage.
    void touch(int id, TouchPhase phase, Point point);
    void keyDown(int code);
    void keyDown(KeyEvent event) { Application::instance().key(std::move(event)); }
    void keyUp(int code);
    void pressKey(int code); // Down, a step, up, a step.
    void type(String text) { Application::instance().type(std::move(text)); }
    void setActive(bool isActive) { Application::instance().setActive(isActive); }

    // Press, a step, release, a step.
    void tap(Point point);
    void drag(Point from, Point to, int steps = 5);
    // Answers false when the node is hidden or something else would get the touch; the log says what.
    [[nodiscard]] bool tap(Node& node);
    [[nodiscard]] bool tapName(std::string_view name);
    [[nodiscard]] bool tapText(std::string_view text);
    // The button of the alert that is on top; false when there is none.
    [[nodiscard]] bool pressAlert(int button = 0);

    // The first one that shows, from the top; else the first hidden one; else null.
    Node* findName(std::string_view name) const;
    Node* findText(std::string_view text) const;
    template <class T> T* find(std::string_view name) const { return dynamic_cast<T*>(findName(name)); }
    template <class T> std::vector<Ref<T>> findAll() const
    {
        std::vector<Ref<T>> found;
        walk([&](Node& node) {
            if (const auto match = dynamic_cast<T*>(&node))
                found.emplace_back(match);
        });
        return found;
    }
    void walk(const std::function<void(Node&)>& visit) const; // Parents first, from the bottom.

    // One line a node: type, name, bounds on the stage, "hidden", text, texture, blend.
    String dump() const;
    // The stage as it would show, from a software renderer; null on a machine without one. With something on
    // the native layer, the whole window.
    Ref<Bitmap> capture() const;
    bool capture(const std::filesystem::path& pngFile) const;

    struct Counts {
        size_t nodes, textures, skeletons, tweens, timers, listeners;
        bool operator==(const Counts&) const = default;
        friend std::ostream& operator<<(std::ostream& stream, const Counts& counts);
    };
    static Counts counts();

    // What reached out of the application.
    Recorder recorded;
    TestAppOptions system; // What the machine says of itself; may change during a test.
    String clipboardText;
    bool keepsAwake = false;
    bool isMinimized = false;
    std::optional<Rect> textInput; // Where the caret of the focused field stands.

private:
    Point windowSize() const override { return system.windowSize; }
    void setWindowSize(double width, double height) override;
    Point screenSize() const override { return system.screenSize; }
    String platformCode() const override { return system.platformCode; }
    String systemName() const override { return system.systemName; }
    bool hasMultiTouch() const override { return system.hasMultiTouch; }
    void setKeepAwake(bool isAwake) override { keepsAwake = isAwake; }
    void setHandCursor(bool) override { }
    void minimize() override { isMinimized = true; }
    void openAddress(const String& address) override { recorded.openedAddresses.push_back(address); }
    String clipboard() const override { return clipboardText; }
    void setClipboard(const String& text) override { clipboardText = text; }
    void setTextInput(std::optional<Rect> caret) override { textInput = caret; }

    Node* find(const std::function<bool(const Node&)>& matches) const;
    void setFolders();

    std::filesystem::path m_folder; // For all that the test writes; goes with it.
    std::map<FileRoot, std::filesystem::path> m_usualFolders;
};
