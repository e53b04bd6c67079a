#pragma once

#include "platform/app/Input.h"
#include "platform/display/Geometry.h"
#include "platform/display/Touch.h"

#include <optional>
#include <variant>

class Bitmap;
class Node;

// The machine around the application: a window of the desktop, or what a test puts in its place.
class Host {
public:
    virtual ~Host() = default;

    virtual Point windowSize() const = 0; // In pixels, as x and y.
    virtual void setWindowSize(double width, double height) = 0; // Made smaller where the desktop is smaller.
    virtual void setIcon(const Bitmap&) { }
    virtual Point screenSize() const = 0;
    virtual String platformCode() const = 0;
    virtual String systemName() const = 0;
    virtual bool hasMultiTouch() const = 0;
    virtual void setKeepAwake(bool isAwake) = 0;
    virtual void setHandCursor(bool isHand) = 0;
    virtual void minimize() = 0;
    virtual void openAddress(const String& address) = 0; // http and https only have passed.
    virtual String clipboard() const = 0;
    virtual void setClipboard(const String& text) = 0;
    // Where the caret of the focused field stands, in window pixels, for input methods; none: no field has
    // the focus.
    virtual void setTextInput(std::optional<Rect> caret) = 0;
};

// What lies above the display tree: it gets input first and is drawn last. Points are window pixels.
class TopLayer {
public:
    virtual ~TopLayer() = default;

    virtual void pass(double seconds, bool hasFrame) = 0;
    virtual Node* node() = 0; // What is drawn.
    // Each answers whether the layer took it, so that it goes no further.
    virtual bool touch(int id, TouchPhase phase, Point point) = 0;
    virtual bool key(KeyEvent& event) = 0;
    virtual bool typed(const String& text) = 0;
    virtual bool composing(const String& text, int caret) = 0; // Of an input method; not yet confirmed.
    virtual bool scrolled(Point point, double notchesRight, double notchesDown) = 0;
    virtual bool wantsHandCursor(Point point) = 0;
    virtual bool covers(Point) { return false; } // Something of it lies there, so the tree shows no cursor.
    virtual uint32_t background() const { return 0; } // Where neither tree nor layer draw.
    virtual void breakOffTouches() { } // Wherever they are; their ends may never come.
    virtual void clear() { } // Between tests.
};

// The program as the system sees it: in front or not, asked to quit, keys, and the passes that drive
// everything.
class Application final : public EventTarget {
public:
    // Events
    static constexpr std::string_view kActivated = "activated";
    static constexpr std::string_view kDeactivated = "deactivated";
    static constexpr std::string_view kQuitAsked = "quit_asked"; // Cancelable.
    static constexpr std::string_view kKeyDown = "key_down"; // KeyEvent.
    static constexpr std::string_view kKeyUp = "key_up"; // KeyEvent.
    static constexpr std::string_view kResized = "resized"; // The window has another size than before.

    // Raised on the node under the mouse, bubbling; data: {right, down} in notches.
    static constexpr std::string_view kWheel = "wheel";

    static Application& instance();

    bool isActive() const { return m_isActive; }
    void quit() { m_isQuitting = true; } // The present pass is the last.
    bool isQuitting() const { return m_isQuitting; }

    // The layer holds no reference to it; whoever makes the top layer takes it away again with null.
    void setTopLayer(TopLayer* layer) { m_topLayer = layer; }
    TopLayer* topLayer() const { return m_topLayer; }

    // Window and system; harmless without a window.
    Point windowSize() const;
    void setWindowSize(double width, double height);
    void setIcon(const Bitmap& picture); // In title bar and task bar.
    Point screenSize() const;
    String platformCode() const; // Three letters: "LNX".
    String systemName() const;
    bool hasMultiTouch() const;
    void setKeepAwake(bool isAwake); // While it is active: a minimised window holds nobody awake.
    bool showsHandCursor() const { return m_showsHandCursor; }
    void openAddress(
        const String& address); // In the system's browser; http and https only. Failures are ignored.
    String clipboard() const;
    void setClipboard(const String& text);
    void setTextInput(std::optional<Rect> caret);
    void releaseMemory(); // A hint.

    // For whoever drives the application. Input waits for the next pass.
    void setHost(Host* host) { m_host = host; }
    void touch(int id, TouchPhase phase, Point point); // In window pixels.
    void key(KeyEvent event);
    void type(String text);
    void compose(String text, int caret);
    void scroll(Point point, double notchesRight, double notchesDown);
    void setActive(bool isActive);
    void focusLost(); // Another window has it, and gets to know when the button is let go.
    void askToQuit();
    void windowResized();
    // Answers and timers that are due; input; scheduler; frame event; layout. Drawing is the window's.
    void pass(double seconds, bool hasFrame);
    void reset(); // Between tests: no listener, no input, active again.

private:
    struct TouchInput {
        int id;
        TouchPhase phase;
        Point point;
    };
    struct TypedInput {
        String text;
    };
    struct Composition {
        String text;
        int caret;
    };
    struct ScrollInput {
        Point point;
        double right, down;
    };
    struct Notice {
        enum Kind { Activated, Deactivated, FocusLost, QuitAsked, Resized } kind;
    };
    using Input = std::variant<TouchInput, KeyEvent, TypedInput, Composition, ScrollInput, Notice>;

    void deliverInput();
    void deliver(const TouchInput& input);
    void deliver(KeyEvent& input);
    void deliver(const TypedInput& input);
    void deliver(const Composition& input);
    void deliver(const ScrollInput& input);
    void deliver(const Notice& notice);
    void updateCursor();

    Host* m_host = nullptr;
    TopLayer* m_topLayer = nullptr;
    std::vector<Input> m_input;
    std::set<int> m_layerTouches; // Those that began on the top layer stay there.
    std::optional<Point> m_pointer; // Of the mouse.
    bool m_isActive = true;
    bool m_isQuitting = false;
    bool m_keepsAwake = false;
    bool m_showsHandCursor = false;
};
