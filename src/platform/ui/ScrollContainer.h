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
    double scrollX();
    double scrollY();
    void setScrollX(double x) { scrollTo(x, m_axes[1].shown); }
    void setScrollY(double y) { scrollTo(m_axes[0].shown, y); }
    // Beyond the ends it shows the end.
    void scrollTo(double x, double y, double seconds = 0);
    static constexpr double minScrollX() { return 0; }
    static constexpr double minScrollY() { return 0; }
    double maxScrollX();
    double maxScrollY();

    // From 10 units of drag until drag, glide and edge return are over. Still true while what lies inside
    // hears the end of the drag. A touch that stops a glide counts until it ends.
    bool isScrolling() const { return m_isDragging || m_isHolding || m_isGliding; }
    // Whether the node lies in something that scrolls, so that a tap on it doesn't count.
    static bool isScrollingAround(const Node& node);
    void stopScrolling(); // At once, within the ends.

    ScrollPolicy horizontalPolicy() const { return m_axes[0].policy; }
    ScrollPolicy verticalPolicy() const { return m_axes[1].policy; }
    void setHorizontalPolicy(ScrollPolicy policy) { setPolicy(0, policy); }
    void setVerticalPolicy(ScrollPolicy policy) { setPolicy(1, policy); }
    bool hasElasticEdges() const { return m_hasElasticEdges; }
    void setElasticEdges(bool isElastic) { m_hasElasticEdges = isElastic; }
    bool snapsToUnits() const { return m_snapsToUnits; }
    void setSnapsToUnits(bool snaps); // Whole positions only, so that texts stay sharp.

    void dispose() override;
    void offAll() override;
    Node* hit(Point local) override; // The whole view, gaps between children included.
    Rect measure() const override { return { 0, 0, m_width, m_height }; }
    const NumberProperty* numberProperty(std::string_view name) const override;
    std::string_view typeName() const override { return "scroll"; }

protected:
    // How changes of the content's size are noticed.
    enum class ContentWatch { EachFrame, ByOwner };
    ScrollContainer(double width, double height, Ref<Container> content, ContentWatch watch);

    bool hasBox() const override { return true; }
    void setBox(double width, double height) override;

    // The size of the content as it is now.
    virtual Point contentSize();
    // What the position shows is brought up to date; called after each change of position or view.
    virtual void viewMoved() { }
    // Where an animated move leads to by now.
    virtual Point travelGoal() { return m_travelGoal; }

    // Reads the content's size anew and holds the position to it. The notice comes with the next layout.
    void refresh();
    // Moves the view along with content that has shifted; a drag or glide under way goes on from there.
    void shift(double x, double y);
    bool isAtEnd(int axis) const { return m_axes[axis].max > 0 && m_axes[axis].raw >= m_axes[axis].max; }
    // Sets the position without a notice of its own.
    void place(int axis, double position);

private:
    enum class Motion : uint8_t { None, Glide, Return, Travel };
    struct Axis {
        ScrollPolicy policy = ScrollPolicy::Auto;
        double raw = 0; // Beyond the ends while it is pulled over an edge.
        double shown = 0;
        double max = 0;
        bool isDragged = false;
        double grabbedAt = 0; // Finger and position at the begin of the drag.
        double draggedFrom = 0;
        Motion motion = Motion::None;
        double start = 0; // Of the motion: position, units a second, seconds since.
        double velocity = 0;
        double time = 0;
    };
    struct Sample {
        double timeMs;
        Point point;
    };
    class Mover;

    double viewLength(int axis) const { return axis == 0 ? m_width : m_height; }
    bool scrolls(int axis) const;
    void setPolicy(int axis, ScrollPolicy policy);
    void attachContent();
    void listen();
    void onAdded(Event&);
    void onRemoved(Event&);
    void onFrame(Event&);
    void onTouch(Event& event);
    void firstLayout();
    void layOut();
    void noticeLater();
    bool show(); // Puts the content where the positions say; answers whether that changed anything.

    void press(Touch& touch);
    void drag(Touch& touch);
    void release(Touch& touch);
    bool mayDrag(int axis, Point distance) const;
    double pulled(int axis, double position) const; // Over an edge it follows less and less.
    double unpulled(int axis, double position) const;
    void startMotion(int axis, double velocity);
    bool advance(double seconds); // Answers whether anything still moves.
    void advance(Axis& axis, int index, double seconds);
    void startMover();
    void stopMotions();
    void settle(); // Ends the scrolling if nothing holds or moves it.

    double m_width, m_height;
    Ref<Container> m_content;
    const ContentWatch m_watch;
    std::array<Axis, 2> m_axes;
    bool m_hasElasticEdges = true;
    bool m_snapsToUnits = false;
    bool m_isDragging = false;
    bool m_isHolding = false; // A touch has stopped a glide and hasn't ended yet.
    bool m_isGliding = false;
    bool m_isNoticeDue = false;
    Ref<Touch> m_touch;
    Point m_touchedAt;
    std::vector<Sample> m_samples; // Of the finger, for the speed at its release.
    Ref<Mover> m_mover;
    Point m_travelFrom, m_travelGoal;
    double m_travelSeconds = 0;
};
