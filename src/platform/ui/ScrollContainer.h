#pragma once

#include "platform/display/Container.h"

#include <array>

enum class ScrollPolicy : uint8_t {
    Auto, // Drags scroll what exceeds the view.
    On,
    Off, // Refuses drags; code still scrolls it.
};

// A view of a set size on a clipped content of any size. What is added to it goes into the content, where it
// counts from 0, 0; the greatest positions follow from what is there now, without a layout pass.
class ScrollContainer : public Container {
public:
    // Events
    static constexpr std::string_view kDragStarted = "drag started"; // Only when the drag scrolls.
    static constexpr std::string_view kScrolled
        = "scrolled"; // The position or the greatest position has changed.
    static constexpr std::string_view kEnded = "ended"; // Drag, glide and edge return are over.

    ScrollContainer(double width, double height);
    ~ScrollContainer() override;

    // Children: those of the content. The container's own children are its parts.
    void addChild(Ref<Node> child) override;
    void addChildAt(Ref<Node> child, int index) override;
    void removeChild(Node& child, Disposal disposal = Disposal::Keep) override;
    Container& content() const { return *m_content; }

    // The position of the view on the content; the content stands at minus it. Tweenable as "scrollX" and
    // "scrollY".
    double scrollX() const { return m_axes[0].shown; }
    double scrollY() const { return m_axes[1].shown; }
    void setScrollX(double x) { scrollTo(x, m_axes[1].shown); }
    void setScrollY(double y) { scrollTo(m_axes[0].shown, y); }
    // Beyond the ends it shows the end.
    void scrollTo(double x, double y, double seconds = 0);
    static constexpr double minScrollX() { return 0; }
    static constexpr double minScrollY() { return 0; }
    double maxScrollX();
    double maxScrollY();
    double contentHeight();

    // From 10 units of drag until drag, glide and edge return are over. Still true while everybody around
    // hears the end of the drag. A touch that stops a glide counts until it ends.
    bool isScrolling() const { return m_isDragging || m_isHolding || m_isGliding || m_isEnding; }
    // Whether the node lies in something that scrolls, so that a tap on it doesn't count.
    static bool isScrollingAround(const Node& node);
    void stopScrolling(); // At once, within the ends.

    ScrollPolicy horizontalPolicy() const { return m_axes[0].policy; }
    ScrollPolicy verticalPolicy() const { return m_axes[1].policy; }
    void setHorizontalPolicy(ScrollPolicy policy) { setPolicy(0, policy); }
    void setVerticalPolicy(ScrollPolicy policy) { setPolicy(1, policy); }
    void setElasticEdges(bool isElastic) { m_hasElasticEdges = isElastic; }
    void setSnapsToUnits(bool snaps); // Whole positions only, so that texts stay sharp.

    void dispose() override;
    Node* hit(Point local) override; // The whole view, gaps between children included.
    Rect measure() const override { return { 0, 0, m_width, m_height }; }
    const NumberProperty* numberProperty(std::string_view name) const override;
    std::string_view typeName() const override { return "scroll"; }

protected:
    // How changes of the content's size are noticed that nobody tells of.
    enum class ContentWatch : uint8_t { EachFrame, ByOwner };
    ScrollContainer(double width, double height, Ref<Container> content, ContentWatch watch);

    bool hasBox() const override { return true; }
    void setBox(double width, double height) override;
    void listeningChanged(std::string_view type, bool isListening) override;

    // What stays put when sizes in the content turn out to be others than estimated.
    enum class Keep : uint8_t {
        Position, // The number that code has asked for.
        End, // A view at the end; else the position.
        Picture, // What is seen: a finger holds it.
    };

    // The size of the content as far as it is known.
    virtual Point contentSize();
    // Reads the sizes in the content anew.
    virtual void readSizes() { }
    // Brings up to date what the view shows; called after each change of position or view.
    virtual void viewMoved(Keep) { }
    // Where an animated move leads to by now.
    virtual Point travelGoal() const { return m_travelGoal; }

    double viewLength(int axis) const { return axis == 0 ? m_width : m_height; }
    double shown(int axis) const { return m_axes[axis].shown; }
    double greatest(int axis) const { return m_axes[axis].max; }
    bool isAtEnd(int axis) const { return m_axes[axis].max > 0 && m_axes[axis].raw >= m_axes[axis].max; }
    // Moves the view along with a content that has shifted; a drag or glide under way goes on from there.
    void shift(int axis, double distance);
    void toStart(); // Without a look at what comes into view.
    void measureContent(); // Takes over the greatest positions.
    // The same, and holds the view to them unless it is dragged or glides. Answers whether that moved it.
    bool hold();
    void noticeLater(); // "scrolled" with the next layout, if something has changed.
    void refresh(); // Reads everything anew.
    void attach(Ref<Node> part) { Container::addChildAt(std::move(part), childCount()); }

    // Where an animated move leads that follows a row; every new move resets it.
    int m_aimedIndex = -1;

private:
    enum class Motion : uint8_t { None, Glide, Return };
    struct Axis {
        ScrollPolicy policy = ScrollPolicy::Auto;
        double raw = 0; // Beyond the ends while it is pulled over an edge.
        double shown = 0;
        double max = 0;
        double toldShown = 0, toldMax = 0;
        bool isDragged = false;
        double grabbedAt = 0; // Finger and position at the begin of the drag.
        double draggedFrom = 0;
        Motion motion = Motion::None;
        bool returnsToEnd = false;
        double start = 0; // Of the motion: position, units a second, seconds since.
        double velocity = 0;
        double time = 0;
    };
    struct Sample {
        double timeMs;
        Point point;
    };
    class Mover;

    bool scrolls(int axis) const;
    void setPolicy(int axis, ScrollPolicy policy);
    void listen(std::string_view type);
    void onStage(Event& event);
    void onFrame(Event&);
    void onTouch(Event& event);
    void onWheel(Event& event);
    void layOut();
    void show(); // Puts the content where the positions say.
    bool hasNews() const;
    void tell(); // Raises "scrolled" if something has changed.
    void jump(Point goal);

    void touchBegan(Touch& touch);
    void touchMoved(Touch& touch);
    void touchEnded(Touch& touch);
    bool mayDrag(int axis, const std::array<double, 2>& distance) const;
    void dropTouch();
    double pulled(int axis, double position) const; // Over an edge it follows less and less.
    double unpulled(int axis, double position) const;
    double speed(int axis) const; // Of the finger.

    void startMotion(int axis, double velocity);
    bool advance(double seconds); // Answers whether anything still moves.
    void advanceAxis(int axis, double seconds);
    bool advanceTravel(double seconds);
    void startMover();
    void moverLeft();
    void stopMotions();
    void end(); // The scrolling is over.

    double m_width, m_height;
    Ref<Container> m_content;
    Ref<ClipRect> m_view;
    const ContentWatch m_watch;
    std::array<Axis, 2> m_axes;
    bool m_hasElasticEdges = true;
    bool m_snapsToUnits = false;
    bool m_isDragging = false;
    bool m_isHolding = false; // A touch has stopped a glide and hasn't ended yet.
    bool m_isGliding = false;
    bool m_isEnding = false; // Over once the touch has been told to all.
    bool m_isTravelling = false;
    bool m_isLaidOut = false;
    Ref<Touch> m_touch;
    Point m_touchedAt;
    std::vector<Sample> m_samples; // Of the finger, for the speed at its release.
    Ref<Mover> m_mover;
    Point m_travelFrom, m_travelGoal;
    double m_travelSeconds = 0, m_travelTime = 0;
};
