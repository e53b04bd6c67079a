#pragma once

#include "platform/display/Container.h"

// The top of a display tree: size, viewport, frame events and touches.
// Events: "root_created" (data: the root), raised in the first pass.
class Stage final : public Container {
public:
    static constexpr int kFrameRate = 30;
    using RootFactory = std::function<Ref<Container>()>;

    explicit Stage(double width = 640, double height = 960);
    ~Stage() override;

    // The root is made in the first pass after start().
    void setRootFactory(RootFactory factory);
    Container* root() const { return m_root.get(); }

    void start();
    void stop();
    bool isRunning() const { return m_isRunning; }
    // Started, and no pass yet: that pass counts 1/30 s and has a frame event, whatever the clock says.
    bool awaitsFirstPass() const { return m_isRunning && m_awaitsFirstPass; }

    double stageWidth() const { return m_stageWidth; }
    double stageHeight() const { return m_stageHeight; }
    void setStageSize(double width, double height);
    const Rect& viewport() const { return m_viewport; } // In window pixels.
    void setViewport(Rect viewport);
    double contentScale() const { return m_viewport.width / m_stageWidth; } // Pixels of a design unit.
    uint32_t color() const { return m_color; }
    void setColor(uint32_t rgb) { m_color = rgb; }
    void setShowsRate(bool isShown) { m_showsRate = isShown; }
    bool showsRate() const { return m_showsRate; }

    // One pass of the tree. elapsedSeconds is real time since the last pass; hasFrame: a frame event is due.
    void pass(double elapsedSeconds, bool hasFrame);
    // The frame event alone, for a tree that is moved by something else than passes.
    void raiseFrame(double seconds);
    // Components lay themselves out before drawing, parents first. A request made twice is answered once; one
    // of a node that is not on the stage by then is dropped.
    void layOut();
    void requestLayout(Node& node, Callback<void()> layout);

    // Input, in stage units.
    void pushTouch(int id, TouchPhase phase, Point global);
    const std::vector<Ref<Touch>>& openTouches() const { return m_touches; }
    void breakOffTouches(); // "moved" and "ended" far below the stage.
    // Something above the tree takes the input: what has not been told yet is dropped, and open touches are
    // broken off in the next pass.
    void interruptTouches();

    // The one tree that the game runs in; null while there is none.
    static Stage* current();
    static void setCurrent(Ref<Stage> stage); // Disposing is the caller's.

    void dispose() override; // Stops it, raises "removed" throughout and lets go of all touches.
    Node* hit(Point local) override;
    Rect measure() const override;
    std::string_view typeName() const override { return "stage"; }

    // Nodes that hear "frame" sign up here, so that a frame costs only those.
    void registerFrameListener(Node& node);

private:
    struct QueuedTouch {
        int id;
        TouchPhase phase;
        Point global;
    };
    struct TouchChange {
        Ref<Touch> touch;
        std::vector<Ref<Node>> left; // Where the mouse was before.
    };
    struct FrameListener {
        Weak<Node> node;
        uint64_t entry;
        int depth;
    };
    struct Layout {
        Weak<Node> node;
        Callback<void()> callback;
    };

    bool hasBox() const override { return true; }
    void makeRoot();
    void deliverTouches();
    Touch* openTouch(int id) const;
    bool update(const QueuedTouch& input, std::vector<TouchChange>& changes);
    void aim(Touch& touch);
    void deliver(const std::vector<TouchChange>& changes);
    void moveAll(TouchPhase phase, double y);

    double m_stageWidth, m_stageHeight;
    Rect m_viewport;
    uint32_t m_color = 0;
    bool m_showsRate = false;
    bool m_isRunning = false;
    bool m_isPassing = false;
    bool m_awaitsFirstPass = false;
    bool m_isInterrupted = false;
    double m_sinceFrame = 0;
    RootFactory m_factory;
    Ref<Container> m_root;
    std::vector<Ref<Touch>> m_touches;
    std::vector<QueuedTouch> m_queue;
    std::vector<FrameListener>
        m_frameListeners; // Sorted by depth, but for those that came since the last frame.
    std::vector<Layout> m_layouts;
};
