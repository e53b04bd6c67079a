/*
 * Moves a content node behind a clip by drag, glide, wheel, timed travel or jump. For each axis
 * `raw` is the exact position that these set, and show() turns it into `shown` and the content's
 * place. A drag that is let go hands its speed to startMotion(), and the mover then calls
 * advance() from the scheduler until both axes rest. After a step viewMoved() lets a subclass
 * react, and tell() raises kScrolled if the position or its greatest value differs from what was
 * last told. hold() measures the ends anew and pulls a resting position back between them.
 */
#include "platform/ui/ScrollContainer.h"

#include "platform/app/Application.h"
#include "platform/display/Scheduler.h"
#include "platform/display/Stage.h"

namespace {

constexpr double kDragDistance = 10; // So far a finger may stray and still tap.
constexpr double kSampleMs = 100; // What tells the speed at a release.
constexpr double kLeastSpeed = 60, kGreatestSpeed = 6000; // Units a second.
constexpr double kGlideDecay = 3; // A glide loses its speed by e^-3 a second.
constexpr double kGlideEnd = 15; // Units a second.
constexpr double kReturnRate = 14; // How hard an edge pulls back.
constexpr double kReturnEnd = 0.4; // Units from the edge.
constexpr double kPull = 0.55; // How far the content follows a finger beyond an edge, at first.
constexpr double kWheelStep = 80; // Units a notch.
constexpr double kWheelSeconds = 0.15;
constexpr double kTolerance = 1e-6;
constexpr int kRounds = 8; // Of estimates and their corrections.

// Each drags a touch that nobody else drags then.
std::vector<const ScrollContainer*>& draggers()
{
    static auto& list = *new std::vector<const ScrollContainer*>;
    return list;
}

// How far a child reaches. One that reports a size of its own counts with that, not with what it draws.
double reach(double drawnEnd, double drawnLength, double reported, double begin)
{
    return std::isfinite(reported) && std::abs(reported - drawnLength) > kTolerance ? begin + reported
                                                                                    : drawnEnd;
}

template <int axis>
constexpr NumberProperty kScroll {
    [](const Object& object) {
        const auto& container = static_cast<const ScrollContainer&>(object);
        return axis == 0 ? container.scrollX() : container.scrollY();
    },
    [](Object& object, double value) {
        auto& container = static_cast<ScrollContainer&>(object);
        axis == 0 ? container.setScrollX(value) : container.setScrollY(value);
    },
};

}

// Moves the view while it glides, returns from an edge or travels; off the scheduler at rest.
class ScrollContainer::Mover final : public Animatable {
public:
    explicit Mover(ScrollContainer& owner)
        : m_owner(&owner)
    {
    }
    bool advance(double seconds) override
    {
        const Ref<ScrollContainer> owner = m_owner.lock();
        return owner && owner->advance(seconds);
    }
    const Object* target() const override { return m_owner.get(); }
    void leftScheduler() override
    {
        if (const Ref<ScrollContainer> owner = m_owner.lock())
            owner->moverLeft();
    }
    void cancel() override { leaveScheduler(); }
    bool isLive() const override { return scheduler(); }

private:
    // Weak, since the container holds its mover; strong references both ways would keep the two
    // alive for good.
    Weak<ScrollContainer> m_owner;
};

ScrollContainer::ScrollContainer(double width, double height)
    : ScrollContainer(width, height, make<Container>(), ContentWatch::EachFrame)
{
}

ScrollContainer::ScrollContainer(double width, double height, Ref<Container> content, ContentWatch watch)
    : m_width(std::max(width, 0.0))
    , m_height(std::max(height, 0.0))
    , m_content(std::move(content))
    , m_view(make<ClipRect>(0, 0, m_width, m_height))
    , m_watch(watch)
{
    setClip(m_view);
    Container::addChildAt(m_content, 0);
    for (const std::string_view type : { std::string_view("added"), std::string_view("removed"),
             std::string_view("frame"), TouchEvent::kType, Application::kWheel })
        listen(type);
}

ScrollContainer::~ScrollContainer()
{
    std::erase(draggers(), this);
    if (m_mover)
        m_mover->leaveScheduler();
}

// What it hears itself survives when all listeners are dropped.
void ScrollContainer::listeningChanged(std::string_view type, bool isListening)
{
    Container::listeningChanged(type, isListening);
    if (!isListening)
        listen(type);
}

void ScrollContainer::listen(std::string_view type)
{
    if (type == "added" || type == "removed")
        on(type, this, &ScrollContainer::onStage);
    else if (type == TouchEvent::kType)
        on(type, this, &ScrollContainer::onTouch);
    else if (type == Application::kWheel)
        on(type, this, &ScrollContainer::onWheel);
    else if (type == "frame" && m_watch == ContentWatch::EachFrame)
        on(type, this, &ScrollContainer::onFrame);
}

void ScrollContainer::onStage(Event& event)
{
    if (event.type == "added")
        noticeLater();
    else
        stopScrolling();
}

void ScrollContainer::onFrame(Event&) { noticeLater(); }

void ScrollContainer::noticeLater()
{
    // Off the stage nothing is asked for; onStage() makes up for it when the container is added.
    if (stage())
        stage()->requestLayout(*this, Callback<void()>(this, &ScrollContainer::layOut));
}

void ScrollContainer::layOut()
{
    if (m_watch == ContentWatch::EachFrame || !m_isLaidOut)
        refresh();
    if (std::exchange(m_isEnding, false))
        raise(kEnded);
    // A greatest position is at least 0, so -1 makes hasNews() true and kScrolled is raised once
    // even when nothing can scroll.
    if (!std::exchange(m_isLaidOut, true))
        m_axes[0].toldMax = -1; // The first layout is news.
    tell();
}

// Children

void ScrollContainer::addChild(Ref<Node> child) { addChildAt(std::move(child), m_content->childCount()); }

void ScrollContainer::addChildAt(Ref<Node> child, int index)
{
    if (!child || child->asContainer() == m_content.get())
        return;
    if (m_content->parent() != this) { // Somebody has removed all children.
        m_content->removeChildren();
        Container::addChildAt(m_content, 0);
    }
    m_content->addChildAt(std::move(child), index);
    noticeLater();
}

void ScrollContainer::removeChild(Node& child, Disposal disposal)
{
    if (child.parent() == m_content.get())
        m_content->removeChild(child, disposal);
    else
        Container::removeChild(child, disposal);
    noticeLater();
}

void ScrollContainer::dispose()
{
    const Ref<ScrollContainer> self(this);
    stopScrolling();
    Container::dispose();
    Container::addChildAt(m_content, 0);
    refresh();
}

Node* ScrollContainer::hit(Point local)
{
    // Outside its box it takes no touch, though clipped children may reach there. Inside, it
    // answers itself where no child is hit, so a drag can begin on an empty spot.
    if (!m_visible || !m_touchable || !measure().contains(local))
        return nullptr;
    Node* const target = Container::hit(local);
    return target ? target : this;
}

const NumberProperty* ScrollContainer::numberProperty(std::string_view name) const
{
    return name == "scrollX" ? &kScroll<0>
        : name == "scrollY"  ? &kScroll<1>
                             : Container::numberProperty(name);
}

// Size

void ScrollContainer::setBox(double width, double height)
{
    if (width == m_width && height == m_height)
        return;
    m_width = m_view->width = width;
    m_height = m_view->height = height;
    refresh();
    viewMoved(Keep::End);
    noticeLater();
}

Point ScrollContainer::contentSize()
{
    Point size;
    for (const Ref<Node>& child : m_content->childrenView()) {
        const Rect drawn = child->bounds(m_content.get());
        const double width = child->width(), height = child->height();
        if (drawn.width <= 0 && drawn.height <= 0 && !(width > 0 || height > 0))
            continue;
        // The pivot counts in unscaled units: a child at x 100 with pivot 50 and scale 2 begins at
        // 0.
        const double left = child->x() - child->pivotX() * std::abs(child->scaleX());
        const double top = child->y() - child->pivotY() * std::abs(child->scaleY());
        size.x = std::max(size.x, reach(drawn.right(), drawn.width, width, left));
        size.y = std::max(size.y, reach(drawn.bottom(), drawn.height, height, top));
    }
    return size;
}

void ScrollContainer::measureContent()
{
    const Point size = contentSize();
    for (int index = 0; index < 2; ++index) {
        const double max = std::max((index == 0 ? size.x : size.y) - viewLength(index), 0.0);
        // Rounded up, so that the last part of a unit can be reached: 200.4 becomes 201. The
        // tolerance keeps 200.0000001 at 200.
        m_axes[index].max = m_snapsToUnits ? std::ceil(max - kTolerance) : max;
    }
}

bool ScrollContainer::hold()
{
    measureContent();
    bool hasMoved = false;
    for (Axis& axis : m_axes) {
        const double held = std::clamp(axis.raw, 0.0, axis.max);
        // An axis that a finger or a motion holds may stand beyond an edge and finds back on its
        // own later. Any other is pulled in here, and the answer tells the caller to report that
        // to viewMoved().
        if (!axis.isDragged && axis.motion == Motion::None && !m_isHolding && axis.raw != held) {
            axis.raw = held;
            hasMoved = true;
        }
    }
    show();
    return hasMoved;
}

void ScrollContainer::refresh()
{
    readSizes();
    if (hold())
        viewMoved(Keep::End);
}

double ScrollContainer::maxScrollX()
{
    refresh();
    if (hasNews())
        noticeLater();
    return m_axes[0].max;
}

double ScrollContainer::maxScrollY()
{
    refresh();
    if (hasNews())
        noticeLater();
    return m_axes[1].max;
}

double ScrollContainer::contentHeight()
{
    refresh();
    return contentSize().y;
}

void ScrollContainer::setSnapsToUnits(bool snaps)
{
    m_snapsToUnits = snaps;
    refresh();
    noticeLater();
}

// Position

void ScrollContainer::show()
{
    for (Axis& axis : m_axes)
        axis.shown = m_snapsToUnits ? std::round(axis.raw) : axis.raw;
    m_content->setPosition(0 - m_axes[0].shown, 0 - m_axes[1].shown); // Never -0.
}

bool ScrollContainer::hasNews() const
{
    return std::any_of(m_axes.begin(), m_axes.end(),
        [](const Axis& axis) { return axis.toldShown != axis.shown || axis.toldMax != axis.max; });
}

void ScrollContainer::tell()
{
    if (!hasNews())
        return;
    for (Axis& axis : m_axes) {
        // Recorded before raising, so that a handler that scrolls again is compared with this
        // position and not told it twice.
        axis.toldShown = axis.shown;
        axis.toldMax = axis.max;
    }
    raise(kScrolled);
}

void ScrollContainer::shift(int index, double distance)
{
    // The places that a drag or glide counts from move along. With raw alone, the next touch or
    // step would compute the old position again and undo the shift.
    Axis& axis = m_axes[index];
    axis.raw += distance;
    axis.draggedFrom += distance;
    axis.start += distance;
    show();
}

void ScrollContainer::scrollTo(double x, double y, double seconds)
{
    const Ref<ScrollContainer> self(this);
    const Point goal { std::isfinite(x) ? x : m_axes[0].shown, std::isfinite(y) ? y : m_axes[1].shown };
    refresh();
    stopMotions();
    m_aimedIndex = -1;
    if (seconds > 0) {
        m_isTravelling = true;
        m_travelFrom = { m_axes[0].raw, m_axes[1].raw };
        m_travelGoal = goal;
        m_travelSeconds = seconds;
        m_travelTime = 0;
        startMover();
    } else {
        jump(goal);
        tell();
    }
    // stopMotions() halts a glide without ending it, so its kEnded is raised here. While a finger
    // drags or holds, that is left to the release; a travel begun here raises its own at the goal.
    if (std::exchange(m_isGliding, false) && !m_isDragging && !m_isHolding)
        end();
}

void ScrollContainer::toStart()
{
    stopScrolling();
    m_axes[0].raw = m_axes[1].raw = 0;
    show();
}

// What comes into view may turn out longer or shorter than it was held to be, and move the ends.
void ScrollContainer::jump(Point goal)
{
    const std::array<double, 2> wanted { goal.x, goal.y };
    std::array<bool, 2> isEnd {};
    // Remembers a goal that lies at the end, or up to 1 unit past it. With max 400 and goal 400,
    // content that turns out longer may raise max to 430; the next round then goes on to 430
    // instead of staying at 400.
    for (int index = 0; index < 2; ++index)
        isEnd[index] = m_axes[index].max > 0 && wanted[index] >= m_axes[index].max
            && wanted[index] <= m_axes[index].max + 1;
    // Each round places the view, lets viewMoved() fill it and measures the ends again. It stops
    // as soon as a round changes nothing, and after kRounds at the latest, since corrected sizes
    // may keep shifting the ends.
    for (int round = 0; round < kRounds; ++round) {
        bool hasMoved = false;
        for (int index = 0; index < 2; ++index) {
            Axis& axis = m_axes[index];
            const double place = isEnd[index] ? axis.max : std::clamp(wanted[index], 0.0, axis.max);
            hasMoved = hasMoved || place != axis.raw;
            axis.raw = place;
            if (axis.isDragged) { // The drag goes on from here.
                // The finger's present place becomes the new grip; otherwise the next move would
                // count from the old one and undo the jump.
                const Point finger = m_touch->position(*this);
                axis.grabbedAt = index == 0 ? finger.x : finger.y;
                axis.draggedFrom = place;
            }
        }
        if (!hasMoved)
            break;
        show();
        viewMoved(Keep::Position);
        hold();
    }
}

// Touches

bool ScrollContainer::scrolls(int index) const
{
    const Axis& axis = m_axes[index];
    return axis.policy == ScrollPolicy::On || (axis.policy == ScrollPolicy::Auto && axis.max > 0);
}

void ScrollContainer::setPolicy(int index, ScrollPolicy policy)
{
    Axis& axis = m_axes[index];
    axis.policy = policy;
    if (policy != ScrollPolicy::Off || !axis.isDragged)
        return;
    axis.isDragged = false;
    startMotion(index, 0);
}

bool ScrollContainer::isScrollingAround(const Node& node)
{
    for (const Container* above = node.parent(); above; above = above->parent())
        if (const auto container = dynamic_cast<const ScrollContainer*>(above);
            container && container->isScrolling())
            return true;
    return false;
}

void ScrollContainer::onTouch(Event& event)
{
    const Ref<ScrollContainer> self(this);
    for (const Ref<Touch>& touch : static_cast<TouchEvent&>(event).touches()) {
        if (!touch->isOn(*this))
            continue;
        if (touch->phase == TouchPhase::Began)
            touchBegan(*touch);
        else if (touch == m_touch && touch->phase == TouchPhase::Moved)
            touchMoved(*touch);
        else if (touch == m_touch && touch->phase == TouchPhase::Ended)
            touchEnded(*touch);
    }
}

// At its end it leaves the wheel to the container around it.
void ScrollContainer::onWheel(Event& event)
{
    if (m_isDragging)
        return;
    refresh();
    // Notches during a travel count from its goal, so two quick ones from 0 lead to 160 and not to
    // 80 plus the way done so far.
    const Point from = m_isTravelling ? m_travelGoal : Point { m_axes[0].raw, m_axes[1].raw };
    const auto goal = [&](int axis, double place, const char* notches) {
        const double wanted = place + event.data[notches].toNumber(0) * kWheelStep;
        return scrolls(axis) ? std::clamp(wanted, 0.0, m_axes[axis].max) : place;
    };
    const Point to { goal(0, from.x, "right"), goal(1, from.y, "down") };
    if (to == from)
        return;
    event.stop();
    scrollTo(to.x, to.y, kWheelSeconds);
}

void ScrollContainer::touchBegan(Touch& touch)
{
    if (m_touch && m_touch->phase != TouchPhase::Ended)
        return; // The first finger drags.
    if (m_touch) // Somebody kept its end from us.
        stopScrolling();
    // The end of the last scroll still waits for a layout; it has to be heard before a new touch
    // begins another.
    if (std::exchange(m_isEnding, false))
        raise(kEnded);
    m_touch = Ref<Touch>(&touch);
    m_touchedAt = touch.position(*this);
    m_samples = { { touch.timeMs, m_touchedAt } };
    if (std::exchange(m_isGliding, false)) {
        // A finger on a gliding container stops it where it is. From here on hold() leaves even a
        // position beyond an edge alone, until the release starts its return.
        m_isHolding = true;
        stopMotions();
    }
    refresh();
}

// One touch scrolls one container. Across its way a container leaves the drag to one around it.
bool ScrollContainer::mayDrag(int axis, const std::array<double, 2>& distance) const
{
    if (!scrolls(axis) || std::abs(distance[axis]) < kDragDistance - kTolerance)
        return false;
    for (const ScrollContainer* const other : draggers())
        if (other != this && other->m_touch == m_touch)
            return false;
    const int across = 1 - axis;
    // Take a container that scrolls sideways inside one that scrolls down: 12 units across and 30
    // down leave the touch to the outer one. With no such container around, the 12 are enough to
    // drag.
    if (std::abs(distance[axis]) >= std::abs(distance[across]) || scrolls(across))
        return true;
    for (const Container* above = parent(); above; above = above->parent())
        if (const auto outer = dynamic_cast<const ScrollContainer*>(above); outer && outer->scrolls(across))
            return false;
    return true;
}

void ScrollContainer::touchMoved(Touch& touch)
{
    if (touch.isBrokenOff) {
        m_samples.clear();
        return;
    }
    const Point point = touch.position(*this);
    m_samples.push_back({ touch.timeMs, point });
    std::erase_if(m_samples, [&](const Sample& sample) { return sample.timeMs < touch.timeMs - kSampleMs; });
    const std::array<double, 2> distance { point.x - m_touchedAt.x, point.y - m_touchedAt.y };
    for (int index = 0; index < 2; ++index) {
        Axis& axis = m_axes[index];
        if (axis.isDragged || !mayDrag(index, distance))
            continue;
        axis.isDragged = true;
        // The first 10 units do not count. A finger gone from 100 to 112 has its grip at 110, so
        // the content starts with 2 units instead of a leap of 12.
        axis.grabbedAt
            = (index == 0 ? m_touchedAt.x : m_touchedAt.y) + std::copysign(kDragDistance, distance[index]);
        // raw may already be stretched beyond an edge, as when a glide was caught there; pulled()
        // applies the stretch again below, so it is taken out first.
        axis.draggedFrom = unpulled(index, axis.raw);
    }
    if (!m_axes[0].isDragged && !m_axes[1].isDragged)
        return;
    if (!std::exchange(m_isDragging, true)) {
        draggers().push_back(this);
        stopMotions();
        raise(kDragStarted);
    }
    // A handler of kDragStarted may have stopped the scrolling, so isDragged is asked again. The
    // position is counted from the grip and not from the last move, so coming back from an edge
    // retraces the same way.
    for (int index = 0; index < 2; ++index)
        if (Axis& axis = m_axes[index]; axis.isDragged)
            axis.raw = pulled(index, axis.draggedFrom + axis.grabbedAt - (index == 0 ? point.x : point.y));
    show();
    viewMoved(Keep::Picture);
    tell();
}

void ScrollContainer::touchEnded(Touch& touch)
{
    if (!touch.isBrokenOff && touch.global != touch.previousGlobal)
        touchMoved(touch);
    // A sample at the time of release makes a resting finger count. After a last move at 1000 ms
    // and a release at 1150, those before 1050 go, one is left and the speed is 0.
    if (!m_samples.empty() && !touch.isBrokenOff) {
        const Point last = m_samples.back().point;
        m_samples.push_back({ touch.timeMs, last });
        std::erase_if(
            m_samples, [&](const Sample& sample) { return sample.timeMs < touch.timeMs - kSampleMs; });
    }
    const std::array<double, 2> speeds { speed(0), speed(1) };
    const bool wasScrolling = m_isDragging || m_isHolding;
    std::array<bool, 2> wasDragged { m_axes[0].isDragged, m_axes[1].isDragged };
    dropTouch();
    // Both axes are tried, dragged or not, since a glide caught beyond an edge still has to
    // return. The sign turns because the position falls when the finger moves right or down.
    for (int index = 0; index < 2; ++index)
        startMotion(index, wasDragged[index] ? -speeds[index] : 0);
    // The parents are still to hear of the touch, and may ask whether it was a drag.
    if (wasScrolling && !m_isGliding) {
        m_isEnding = true;
        noticeLater();
    }
}

void ScrollContainer::dropTouch()
{
    m_touch = nullptr;
    m_isDragging = m_isHolding = false;
    m_axes[0].isDragged = m_axes[1].isDragged = false;
    std::erase(draggers(), this);
}

double ScrollContainer::speed(int axis) const
{
    if (m_samples.size() < 2 || m_samples.back().timeMs <= m_samples.front().timeMs)
        return 0;
    const Sample &first = m_samples.front(), &last = m_samples.back();
    const double way = axis == 0 ? last.point.x - first.point.x : last.point.y - first.point.y;
    return std::clamp(way / (last.timeMs - first.timeMs) * 1000, -kGreatestSpeed, kGreatestSpeed);
}

double ScrollContainer::pulled(int index, double position) const
{
    const double held = std::clamp(position, 0.0, m_axes[index].max);
    const double length = viewLength(index), beyond = std::abs(position - held);
    if (!m_hasElasticEdges || beyond == 0 || length <= 0)
        return held;
    // With a view of 300, a finger 100 beyond an edge stretches by 55 / (1 + 55 / 300), about
    // 46.5. However far it goes, the stretch stays below the length of the view.
    return held + std::copysign(beyond * kPull / (1 + beyond * kPull / length), position - held);
}

double ScrollContainer::unpulled(int index, double position) const
{
    const double held = std::clamp(position, 0.0, m_axes[index].max);
    const double length = viewLength(index), beyond = std::abs(position - held);
    // The reverse of pulled(): 46.5 gives about 100 again. A stretch as long as the view has no
    // reverse and is taken as it is.
    if (beyond == 0 || beyond >= length)
        return position;
    return held + std::copysign(beyond / (kPull * (1 - beyond / length)), position - held);
}

// Motions

void ScrollContainer::startMotion(int index, double velocity)
{
    Axis& axis = m_axes[index];
    const double beyond = axis.raw - std::clamp(axis.raw, 0.0, axis.max);
    if (beyond == 0 && std::abs(velocity) < kLeastSpeed)
        return;
    // Beyond an edge it returns however slow the release was. The inward speed is held to
    // kReturnRate times the overhang, 280 for 20 units, which is the fastest that the formula in
    // advanceAxis() can take without crossing the edge.
    axis.motion = beyond == 0 ? Motion::Glide : Motion::Return;
    axis.returnsToEnd = beyond > 0;
    axis.start = axis.raw;
    axis.time = 0;
    // An edge is never overshot on the way back.
    axis.velocity = beyond > 0 ? std::max(velocity * kPull, -kReturnRate * beyond)
        : beyond < 0           ? std::min(velocity * kPull, -kReturnRate * beyond)
                               : velocity;
    m_isGliding = true;
    startMover();
}

void ScrollContainer::startMover()
{
    if (!m_mover)
        m_mover = make<Mover>(*this);
    Scheduler::global().add(m_mover);
}

bool ScrollContainer::advance(double seconds)
{
    if (m_isTravelling)
        return advanceTravel(seconds);
    if (!m_isGliding)
        return false;
    for (int index = 0; index < 2; ++index)
        advanceAxis(index, seconds);
    show();
    viewMoved(Keep::Picture);
    tell();
    if (m_axes[0].motion != Motion::None || m_axes[1].motion != Motion::None)
        return true;
    // Cleared before end(), because its handler may start a new motion, whose flag has to stay
    // set.
    if (std::exchange(m_isGliding, false))
        end();
    return m_isGliding || m_isTravelling; // The handler may have set it moving again.
}

void ScrollContainer::advanceAxis(int index, double seconds)
{
    Axis& axis = m_axes[index];
    if (axis.motion == Motion::None)
        return;
    axis.time += seconds;
    if (axis.motion == Motion::Glide) {
        const double decay = std::exp(-kGlideDecay * axis.time);
        // Counted from the start and the whole time, so the frame rate does not matter. A speed of
        // 600 runs out after 600 / 3 = 200 units at most.
        axis.raw = axis.start + axis.velocity / kGlideDecay * (1 - decay);
        const double edge = std::clamp(axis.raw, 0.0, axis.max);
        if (edge == axis.raw) {
            if (std::abs(axis.velocity * decay) < kGlideEnd) {
                axis.motion = Motion::None;
                if (m_snapsToUnits)
                    axis.raw = std::round(axis.raw);
            }
            return;
        }
        axis.raw = edge;
        axis.motion = m_hasElasticEdges ? Motion::Return : Motion::None;
        if (!m_hasElasticEdges)
            return;
        // It swings over the edge with the speed that it had when it got there.
        const double left = std::clamp(1 - (edge - axis.start) * kGlideDecay / axis.velocity, decay, 1.0);
        axis.returnsToEnd = axis.velocity > 0;
        // Only the time after the crossing counts for the return. From 350 at 600 a second with
        // the edge at 400, 1 - 50 * 3 / 600 = 0.75 of the speed is left, 450, and the crossing
        // came after about 0.096 s.
        axis.time -= -std::log(left) / kGlideDecay;
        axis.start = edge;
        axis.velocity *= left;
    }
    // The end is read at each step, so a return follows content that grows or shrinks meanwhile.
    const double edge = axis.returnsToEnd ? axis.max : 0;
    const double from = axis.start - edge;
    const double beyond
        = (from + (axis.velocity + kReturnRate * from) * axis.time) * std::exp(-kReturnRate * axis.time);
    axis.raw = edge + beyond;
    // A swing out from the edge starts at 0 beyond it and would end at once by distance alone.
    // After 1 / 14 s, about 0.07, it stands farthest out, so the distance counts from then on.
    if (std::abs(beyond) < kReturnEnd && axis.time > 1 / kReturnRate) {
        axis.raw = edge;
        axis.motion = Motion::None;
    }
}

bool ScrollContainer::advanceTravel(double seconds)
{
    m_travelTime += seconds;
    const double left = std::max(1 - m_travelTime / m_travelSeconds, 0.0);
    // Fast first and slow at the end: after half the time 1 - 0.125 = 0.875 of the way is done.
    const double way = 1 - left * left * left;
    // Asked anew at each step, since a subclass may move the goal while the travel runs.
    const Point goal = travelGoal();
    const bool isThere = left < kTolerance;
    if (isThere)
        m_isTravelling = false;
    const auto between = [&](int axis, double from, double to) {
        return isThere ? to : from + (std::clamp(to, 0.0, m_axes[axis].max) - from) * way;
    };
    jump({ between(0, m_travelFrom.x, goal.x), between(1, m_travelFrom.y, goal.y) });
    tell();
    if (isThere)
        end();
    return m_isTravelling || m_isGliding;
}

// Somebody has ended all that moves this container, or everything.
void ScrollContainer::moverLeft()
{
    // When a motion ends by itself, advance() has cleared both flags before, so nothing happens
    // here then.
    if (m_isGliding || m_isTravelling)
        stopScrolling();
}

void ScrollContainer::stopMotions()
{
    m_isTravelling = false;
    m_axes[0].motion = m_axes[1].motion = Motion::None;
}

void ScrollContainer::stopScrolling()
{
    const Ref<ScrollContainer> self(this);
    const bool wasScrolling = isScrolling();
    stopMotions();
    dropTouch();
    // Cleared before the mover leaves the scheduler, or moverLeft() could call back into this
    // method.
    m_isGliding = m_isEnding = false;
    if (m_mover)
        m_mover->leaveScheduler();
    // With drag and motions gone, hold() sets a position beyond an edge back at once, without a
    // gradual return.
    if (hold())
        viewMoved(Keep::End);
    if (wasScrolling)
        end();
}

void ScrollContainer::end() { raise(kEnded); }
