/*
 * Holds what the nodes of the display tree share: place, size, looks, events and geometry. Setters
 * write plain fields and mark the matrix stale; matrix() rebuilds it when next asked, and bounds,
 * hits and conversions between nodes build on it. enterStage() first passes the stage down a whole
 * subtree without raising events, while announceAdded() and announceRemoved() walk it raising
 * them. Since listeners may change the tree at that time, the walks hold references and check
 * their flags again after each step.
 */
#include "platform/display/Node.h"

#include "platform/app/Loop.h"
#include "platform/display/Container.h"
#include "platform/display/Filter.h"
#include "platform/display/Scheduler.h"
#include "platform/display/Stage.h"

#include <numbers>

namespace {

size_t liveNodes = 0;

// Where points go that come through a scale of 0: far outside everything.
constexpr double kNowhere = 1e12;

constexpr double kTurn = 2 * std::numbers::pi;

// Compares angles apart from whole turns: pi and -pi differ by exactly one turn and so count as
// the same.
bool isSameAngle(double left, double right)
{
    const double turns = (left - right) / kTurn;
    return std::abs(turns - std::round(turns)) < 1e-9;
}

// Null when they lie in different trees.
const Node* commonAncestor(const Node* left, const Node* right)
{
    // Once both stand at the same depth they climb in step, so they meet at the nearest shared
    // node, or both become null together after their roots.
    int leftDepth = left->depth(), rightDepth = right->depth();
    for (; leftDepth > rightDepth; --leftDepth)
        left = left->parent();
    for (; rightDepth > leftDepth; --rightDepth)
        right = right->parent();
    while (left != right) {
        left = left->parent();
        right = right->parent();
    }
    return left;
}

// Turns a getter and a setter into plain functions on Object. The casts are unchecked, so the
// object must be a Node. Virtual accessors are still called through their overrides.
template <double (Node::*getter)() const, void (Node::*setter)(double)>
constexpr NumberProperty kAccessors {
    [](const Object& object) { return (static_cast<const Node&>(object).*getter)(); },
    [](Object& object, double value) { (static_cast<Node&>(object).*setter)(value); },
};

}

Node::Node() { ++liveNodes; }

Node::~Node() { --liveNodes; }

size_t Node::liveCount() { return liveNodes; }

// Place. What is no number would spoil the bounds of everything above, so it changes nothing.

void Node::place(double& field, double value)
{
    // An equal value leaves the cached matrix valid.
    if (field == value || !std::isfinite(value))
        return;
    field = value;
    m_isMatrixStale = true;
}

void Node::setX(double x) { place(m_x, x); }

void Node::setY(double y) { place(m_y, y); }

void Node::setPivot(double x, double y)
{
    place(m_pivotX, x);
    place(m_pivotY, y);
}

void Node::setScaleX(double scale) { place(m_scaleX, scale); }

void Node::setScaleY(double scale) { place(m_scaleY, scale); }

void Node::setSkewX(double angle) { place(m_skewX, angle); }

void Node::setSkewY(double angle) { place(m_skewY, angle); }

void Node::setRotation(double angle) { place(m_rotation, angle); }

// Takes the scale as arguments so that setWidth() and setHeight() can try a scale of 1 without
// touching the node.
Matrix Node::placed(double scaleX, double scaleY) const
{
    Matrix matrix { scaleX, 0, 0, scaleY, m_x, m_y };
    if (m_rotation != 0 || m_skewX != 0 || m_skewY != 0) {
        // The rotation turns both axes on.
        const double acrossAngle = m_skewY + m_rotation, downAngle = m_skewX + m_rotation;
        const double cos = std::cos(acrossAngle), sin = std::sin(acrossAngle);
        const bool isSkewed = acrossAngle != downAngle;
        matrix.a = scaleX * cos;
        matrix.b = scaleX * sin;
        matrix.c = -scaleY * (isSkewed ? std::sin(downAngle) : sin);
        matrix.d = scaleY * (isSkewed ? std::cos(downAngle) : cos);
    }
    // Shifts the content so that the pivot lands on x, y. With x 100, scale 2 and pivot 10, tx
    // becomes 80, and the own point 10 comes out at 80 + 20 = 100.
    matrix.tx -= matrix.a * m_pivotX + matrix.c * m_pivotY;
    matrix.ty -= matrix.b * m_pivotX + matrix.d * m_pivotY;
    return matrix;
}

const Matrix& Node::matrix() const
{
    if (m_isMatrixStale) {
        m_matrix = placed(m_scaleX, m_scaleY);
        m_isMatrixStale = false;
    }
    return m_matrix;
}

// Fills the fields so that placed() would give the same matrix again, up to rounding, and keeps
// the given one as the cache. It is used exactly as passed in until a place value changes.
void Node::setMatrix(const Matrix& matrix)
{
    m_pivotX = m_pivotY = 0;
    m_x = matrix.tx;
    m_y = matrix.ty;
    m_scaleX = std::hypot(matrix.a, matrix.b);
    m_scaleY = std::hypot(matrix.c, matrix.d);
    if (matrix.determinant() < 0) // Mirrored: along the axis that needs no turn.
        (matrix.a < 0 ? m_scaleX : m_scaleY) *= -1;

    // An axis of length 0 has no direction of its own and goes along with the other one.
    double acrossAngle = m_scaleX < 0 ? std::atan2(-matrix.b, -matrix.a) : std::atan2(matrix.b, matrix.a);
    double downAngle = m_scaleY < 0 ? std::atan2(matrix.c, -matrix.d) : std::atan2(-matrix.c, matrix.d);
    if (m_scaleX == 0)
        acrossAngle = downAngle;
    if (m_scaleY == 0)
        downAngle = acrossAngle;
    // Equal angles are a pure rotation, others are kept as two skews with rotation 0. A half turn
    // yields pi for one axis and -pi for the other, which is why whole turns must not count.
    const bool isSkewed = !isSameAngle(acrossAngle, downAngle);
    m_rotation = isSkewed ? 0 : acrossAngle;
    m_skewX = isSkewed ? downAngle : 0;
    m_skewY = isSkewed ? acrossAngle : 0;

    m_matrix = matrix;
    m_isMatrixStale = false;
}

// Size

double Node::width() const { return boundsThrough(matrix()).width; }

double Node::height() const { return boundsThrough(matrix()).height; }

// A node with a box gets a new box, divided by its scale so that the scaled result has the wanted
// width. Others are measured at a scale of 1 and scaled to fit: content 50 wide set to 100 gets
// scale 2, or -2 if it was mirrored. Measuring at 1 also lets a node come back from scale 0.
// Content without width keeps its scale, as there is nothing to divide by.
void Node::setWidth(double width)
{
    if (!std::isfinite(width))
        return;
    width = std::max(width, 0.0);
    if (hasBox()) {
        setBox(m_scaleX != 0 ? width / std::abs(m_scaleX) : width, measure().height);
        return;
    }
    const double unscaled = boundsThrough(placed(1, m_scaleY)).width;
    if (unscaled > 0)
        setScaleX(std::copysign(width / unscaled, m_scaleX));
}

void Node::setHeight(double height)
{
    if (!std::isfinite(height))
        return;
    height = std::max(height, 0.0);
    if (hasBox()) {
        setBox(measure().width, m_scaleY != 0 ? height / std::abs(m_scaleY) : height);
        return;
    }
    const double unscaled = boundsThrough(placed(m_scaleX, 1)).height;
    if (unscaled > 0)
        setScaleY(std::copysign(height / unscaled, m_scaleY));
}

Rect Node::boundsThrough(const Matrix& matrix) const { return matrix.applyToBounds(measure()); }

// Looks

void Node::setAlpha(double alpha) { m_alpha = alpha > 0 ? std::min(alpha, 1.0) : 0; }

void Node::setVisible(bool isVisible) { m_visible = isVisible; }

void Node::setTouchable(bool isTouchable) { m_touchable = isTouchable; }

void Node::setBlend(std::string_view text)
{
    if (m_blendText == text)
        return;
    m_blend = parseBlend(text);
    m_blendText = text;
}

void Node::setFilter(Ref<Filter> filter) { m_filter = std::move(filter); }

// Tree

Node& Node::topmost()
{
    Node* node = this;
    while (node->m_parent)
        node = node->m_parent;
    return *node;
}

int Node::depth() const
{
    int depth = 0;
    for (const Node* above = m_parent; above; above = above->m_parent)
        ++depth;
    return depth;
}

// The parent's list may hold the last reference, so the node holds itself until the end. Without a
// parent there is no removeChild() to go through, and the disposal is done here.
void Node::removeFromParent(Disposal disposal)
{
    const Ref<Node> self(this);
    if (const Ref<Container> parent = m_parent) {
        parent->removeChild(*this, disposal);
    } else if (disposal == Disposal::Dispose) {
        dispose();
        // Catches tweens that were started while dispose() ran.
        removeTweensOf(*this);
    }
}

void Node::dispose()
{
    const Ref<Node> self(this); // A listener may hold the last reference.
    removeTweensOf(*this);
    offAll();
}

bool Node::perform(NodeAction) { return false; }

// Nodes that don't offer the action just return false, which is ignored, so the walk goes on past
// them.
void Node::performBelow(Node& node, NodeAction action)
{
    const Ref<Node> self(&node);
    if (node.m_container)
        for (const Ref<Node>& child : node.m_container->children())
            performBelow(*child, action);
    node.perform(action);
}

EventTarget* Node::bubbleParent() const { return m_parent; }

// Off the stage only the flag is kept, and enterStage() registers the node later. When listening
// ends the flag is cleared, and nothing is unregistered here.
void Node::listeningChanged(std::string_view type, bool isListening)
{
    if (type != "frame")
        return;
    m_hearsFrame = isListening;
    if (isListening && m_stage)
        m_stage->registerFrameListener(*this);
}

void Node::enterStage(Stage* stage)
{
    m_stage = stage;
    m_isAnnounced = false;
    // A place in the old stage's list means nothing on the new one, so it is cleared before
    // registering again.
    m_frameEntry = 0;
    if (stage && m_hearsFrame)
        stage->registerFrameListener(*this);
    if (m_container)
        for (const Ref<Node>& child : m_container->m_children)
            child->enterStage(stage);
}

// Handlers may move, remove or dispose anything. Whoever brings a node back announces it anew with all that
// lies below, so both walks only need to look whether the node still stands as they left it.

void Node::announceAdded()
{
    const Ref<Node> self(this);
    // Set before the event, so that a listener that takes the node away can clear it and the walk
    // below notices.
    m_isAnnounced = true;
    guarded("display", [this] { raise("added"); });
    if (!m_container || m_container->m_children.empty())
        return;
    for (const Ref<Node>& child : m_container->children()) {
        if (!m_isAnnounced)
            return;
        // Skips a child that a listener has moved elsewhere, or has removed and added again, since
        // it then had its event already.
        if (child->m_parent == m_container && !child->m_isAnnounced)
            child->announceAdded();
    }
}

void Node::announceRemoved()
{
    const Ref<Node> self(this);
    // Clearing the flag before the event keeps a nested removal from raising "removed" twice. A
    // node that never had "added" raises nothing, but its children are still visited.
    if (std::exchange(m_isAnnounced, false))
        guarded("display", [this] { raise("removed"); });
    if (!m_container || m_container->m_children.empty())
        return;
    for (const Ref<Node>& child : m_container->children()) {
        // A set flag means a listener has brought the node back, and its children with it.
        if (m_isAnnounced)
            return;
        if (child->m_parent == m_container)
            child->announceRemoved();
    }
}

// Geometry

Matrix Node::matrixTo(const Node* space) const
{
    const Node* const meeting = space ? commonAncestor(this, space) : nullptr;
    Matrix up;
    for (const Node* node = this; node != meeting && node->m_parent; node = node->m_parent)
        up = up.then(node->matrix());
    // When the space is an ancestor the way up is already the answer, and no inverse is needed.
    if (!space || space == meeting)
        return up;
    Matrix down;
    for (const Node* node = space; node != meeting && node->m_parent; node = node->m_parent)
        down = down.then(node->matrix());
    return down.isInvertible() ? up.then(down.inverse()) : Matrix { 0, 0, 0, 0, kNowhere, kNowhere };
}

Rect Node::bounds(const Node* space) const
{
    return space && space != this ? boundsThrough(matrixTo(space)) : measure();
}

Point Node::toGlobal(Point local) const { return matrixTo(nullptr).apply(local); }

Point Node::toLocal(Point global) const
{
    const Matrix up = matrixTo(nullptr);
    return up.isInvertible() ? up.inverse().apply(global) : Point { kNowhere, kNowhere };
}

// Asks the stored flags, so overrides of visible() and touchable() have no say. The point is in
// own units.
Node* Node::hit(Point local)
{
    return m_visible && m_touchable && measure().contains(local) ? this : nullptr;
}

const NumberProperty* Node::numberProperty(std::string_view name) const
{
    // "scale" reads scaleX but sets both axes, so with uneven scales a tween starts from the
    // horizontal one. The table is static, which keeps the returned pointers valid for good.
    static constexpr std::pair<std::string_view, const NumberProperty*> kProperties[] {
        { "x", &kAccessors<&Node::x, &Node::setX> },
        { "y", &kAccessors<&Node::y, &Node::setY> },
        { "alpha", &kAccessors<&Node::alpha, &Node::setAlpha> },
        { "scale", &kAccessors<&Node::scaleX, &Node::setScale> },
        { "scaleX", &kAccessors<&Node::scaleX, &Node::setScaleX> },
        { "scaleY", &kAccessors<&Node::scaleY, &Node::setScaleY> },
        { "width", &kAccessors<&Node::width, &Node::setWidth> },
        { "height", &kAccessors<&Node::height, &Node::setHeight> },
        { "rotation", &kAccessors<&Node::rotation, &Node::setRotation> },
        { "skewX", &kAccessors<&Node::skewX, &Node::setSkewX> },
        { "skewY", &kAccessors<&Node::skewY, &Node::setSkewY> },
        { "pivotX", &kAccessors<&Node::pivotX, &Node::setPivotX> },
        { "pivotY", &kAccessors<&Node::pivotY, &Node::setPivotY> },
    };
    for (const auto& [known, property] : kProperties)
        if (known == name)
            return property;
    return nullptr;
}
