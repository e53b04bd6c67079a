#pragma once

#include "platform/app/Application.h"
#include "platform/native/NativeNodes.h"
#include "platform/native/PointerEvent.h"

class FocusNode;

// The display list above the tree, in window pixels, side bands included. It gets input first and works with
// or without a running tree. Its nodes are those of the display tree: they raise "added", "removed" and, 30
// times a second, "frame"; pointers raise PointerEvent on them. What is pressed here never reaches the tree.
class NativeLayer final : public TopLayer {
public:
    static NativeLayer& instance(); // Made at the first call, which puts it on top of the application.

    // What everything is added to. It also carries the events that parts of the program raise for each other;
    // removing its children keeps the listeners.
    NativeSprite& root() { return *m_root; }

    double width() const; // Of the window, in pixels.
    double height() const;
    uint32_t background() const override { return m_background; } // Shows where nothing is drawn.
    void setBackground(uint32_t rgb) { m_background = rgb; }

    // Keys and typed text go to the node with the focus.
    FocusNode* focus() const;
    void setFocus(FocusNode* node);

    // Alerts lie above everything else and take all input.
    Container& alerts() { return *m_alerts; }
    bool hasAlert() const { return m_alerts->childCount() > 0; }
    // Breaks off all touches that are under way, here and on the tree, and takes the focus from its node.
    void interruptInput();
    void breakOffTouches() override; // The focus stays.

    // The topmost node under the point that takes input; null if none does.
    Node* hit(Point point);

    void clear() override; // Between tests: no node, no listener, no focus.

    void pass(double seconds, bool hasFrame) override;
    Node* node() override;
    bool touch(int id, TouchPhase phase, Point point) override;
    bool key(KeyEvent& event) override;
    bool typed(const String& text) override;
    bool composing(const String& text, int caret) override;
    bool scrolled(Point point, double notchesRight, double notchesDown) override;
    bool wantsHandCursor(Point point) override;
    bool covers(Point point) override;

private:
    struct Pointer {
        Weak<Node> pressed;
        Weak<FocusNode> field; // Around it.
        Weak<Node> over; // Had "enter" last.
        bool isOurs = false; // Began on this layer; the rest of the touch stays here.
        bool isDown = false;
    };

    NativeLayer();
    void interruptTouches();
    bool press(int id, Point point);
    void click(int id, const Ref<Node>& pressed, const Ref<Node>& released, Point point);
    void raise(Node* node, std::string_view type, int id, Point point, bool isPressed);
    void moveOver(int id, Node* node, Point point, bool isPressed);
    void tellCaret();

    Ref<Stage> m_stage; // Gives the nodes their events; it never runs by itself.
    Ref<NativeSprite> m_root;
    Ref<Node> m_fields; // Draws the text inputs above the root.
    Ref<Container> m_alerts;
    uint32_t m_background = 0;
    std::map<int, Pointer> m_pointers;
    std::set<int> m_keysDown; // Those that went to a focused node; their ends do too.
    Weak<FocusNode> m_focus;
    std::optional<Rect> m_caret; // As the system was told.
    double m_sinceFrame = 0;
};

// A node that takes the focus when it is pressed, and then keys and typed text.
class FocusNode : public Container {
public:
    bool hasFocus() const { return NativeLayer::instance().focus() == this; }
    void takeFocus() { NativeLayer::instance().setFocus(this); }
    void giveUpFocus()
    {
        if (hasFocus())
            NativeLayer::instance().setFocus(nullptr);
    }

protected:
    friend class NativeLayer;

    virtual bool acceptsFocus() const { return true; }
    virtual void focusChanged(bool hasFocus) = 0;
    virtual void pointed(TouchPhase phase, Point point)
        = 0; // In window pixels; from the press on it to its end.
    virtual void key(KeyEvent& event) = 0;
    virtual void typed(const String& text) = 0;
    virtual void composing(const String& text, int caret) = 0; // The caret in characters of the text.
    virtual bool scrolled(Point point, double notchesRight, double notchesDown) = 0;
    virtual std::optional<Rect> caret() const = 0; // In window pixels; none: it takes no typed text.
};
