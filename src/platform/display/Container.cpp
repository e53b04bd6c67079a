/*
 * Keeps an ordered list of children and answers hits and bounds through it. Additions and removals
 * run handlers that may change the tree again, so the code holds references to what it works on
 * and checks the parent anew after each announcement. Parent pointers, stage membership and the
 * list are changed together. Removals end in take(), and changes of order within the list go
 * through place(), except for sorting.
 */
#include "platform/display/Container.h"

#include "platform/display/Stage.h"
#include "platform/value/Sort.h"

// Turns a negative size around: x 100 with width -30 becomes x 70 with width 30.
Rect ClipRect::rect() const
{
    return { width < 0 ? x + width : x, height < 0 ? y + height : y, std::abs(width), std::abs(height) };
}

const NumberProperty* ClipRect::numberProperty(std::string_view name) const
{
    // Makes one getter and setter pair per field. The casts rely on the object being a ClipRect.
    static constexpr auto field = []<double ClipRect::*member>() {
        return NumberProperty { [](const Object& object) {
                                   return static_cast<const ClipRect&>(object).*member;
                               },
            [](Object& object, double value) { static_cast<ClipRect&>(object).*member = value; } };
    };
    // Static, so the returned pointers stay valid.
    static constexpr NumberProperty kX = field.operator()<&ClipRect::x>();
    static constexpr NumberProperty kY = field.operator()<&ClipRect::y>();
    static constexpr NumberProperty kWidth = field.operator()<&ClipRect::width>();
    static constexpr NumberProperty kHeight = field.operator()<&ClipRect::height>();
    return name == "x"     ? &kX
        : name == "y"      ? &kY
        : name == "width"  ? &kWidth
        : name == "height" ? &kHeight
                           : nullptr;
}

Container::Container() { m_container = this; }

Container::~Container()
{
    // Children may outlive the container through other references, so their pointers back to it
    // must be cleared.
    for (const Ref<Node>& child : m_children) {
        child->m_parent = nullptr;
        if (child->m_stage)
            child->enterStage(nullptr);
    }
}

// Adding

void Container::addChild(Ref<Node> child) { addChildAt(std::move(child), childCount()); }

void Container::addChildAt(Ref<Node> child, int index)
{
    // True for the container itself too, so no node can end up inside itself.
    const auto isAbove = [&] { return child->m_container && child->m_container->contains(*this); };
    if (!child || child->m_stage == child.get() || isAbove())
        return;
    const Ref<Container> self(this);
    if (child->m_parent && child->m_parent != this) {
        const Ref<Container> old(child->m_parent);
        // Goes through the virtual method so that an override in the old parent takes part. If
        // that leaves the child in place, take() removes it.
        old->removeChild(*child);
        if (child->m_parent == old)
            old->take(*child, Disposal::Keep);
        // Handlers may have placed it elsewhere, or this container below it.
        if ((child->m_parent && child->m_parent != this) || isAbove())
            return;
    }
    // A child that is already here only changes its place; nothing is announced.
    if (child->m_parent == this) {
        place(*child, index);
        return;
    }
    // The index is clamped here, after the handlers, because they may have changed the count.
    m_children.insert(m_children.begin() + std::clamp(index, 0, childCount()), child);
    child->m_parent = this;
    // Marks a new stay, by which take() notices a child that was removed and added again.
    ++child->m_attachment;
    // The child enters the stage before it is announced, so that handlers find it there.
    if (m_stage)
        child->enterStage(m_stage);
    // A container that was not announced yet will be, with what is in it by then.
    if (m_isAnnounced)
        child->announceAdded();
}

// Removing

void Container::removeChild(Node& child, Disposal disposal) { take(child, disposal); }

void Container::removeChildAt(int index, Disposal disposal)
{
    if (Node* const child = childAt(index))
        take(*child, disposal);
}

void Container::removeChildren(Disposal disposal)
{
    const Ref<Container> self(this);
    // Walks a copy; take() skips those that a handler has moved away meanwhile.
    for (const Ref<Node>& child : children())
        take(*child, disposal);
}

void Container::take(Node& node, Disposal disposal)
{
    if (node.m_parent != this)
        return;
    // Handlers may drop the last other reference to the container or the child.
    const Ref<Container> self(this);
    const Ref<Node> child(&node);
    const uint32_t attachment = child->m_attachment;
    // Announced while still attached, so handlers see the child in its old place.
    if (child->m_stage)
        child->announceRemoved();
    // A handler may have removed it already, and even added it again: then that holds.
    if (child->m_parent == this && child->m_attachment == attachment) {
        // The index is looked up only now, since handlers may have reordered the list.
        m_children.erase(m_children.begin() + childIndex(*child));
        child->m_parent = nullptr;
        if (child->m_stage)
            child->enterStage(nullptr);
    }
    // A child that a handler has given a new parent is still in use and is not disposed of.
    if (disposal == Disposal::Dispose && !child->m_parent)
        child->dispose();
}

void Container::dispose()
{
    const Ref<Container> self(this);
    removeChildren(Disposal::Dispose);
    Node::dispose();
}

// Order

void Container::setChildIndex(Node& child, int index)
{
    if (child.m_parent == this)
        place(child, index);
}

// Shifts the nodes in between by one. In A B C D, moving A to 2 gives B C A D, and moving D to 1
// gives A D B C. The child must be in this container.
void Container::place(Node& child, int index)
{
    const auto from = m_children.begin() + childIndex(child);
    const auto to = m_children.begin() + std::clamp(index, 0, childCount() - 1);
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}

int Container::childIndex(const Node& child) const
{
    if (child.m_parent != this)
        return -1;
    return static_cast<int>(std::find(m_children.begin(), m_children.end(), &child) - m_children.begin());
}

Node* Container::childAt(int index) const
{
    return index >= 0 && index < childCount() ? m_children[static_cast<size_t>(index)].get() : nullptr;
}

Node* Container::childByName(std::string_view name) const
{
    for (const Ref<Node>& child : m_children)
        if (child->name == name)
            return child.get();
    return nullptr;
}

bool Container::contains(const Node& node) const
{
    // Climbs from the node to the root, so the cost depends on the depth and not on the number of
    // children.
    const Node* inner = &node;
    while (inner && inner != this)
        inner = inner->m_parent;
    return inner;
}

void Container::sortChildren(const std::function<double(Node&, Node&)>& compare)
{
    // Sorts a copy, because the comparator is foreign code that may alter the list during the
    // sort.
    const auto before = m_children;
    auto sorted = before;
    sortWith(sorted, [&](const Ref<Node>& left, const Ref<Node>& right) { return compare(*left, *right); });
    if (m_children == before) // Unless the comparator has changed them.
        m_children = std::move(sorted);
}

void Container::setClip(Ref<ClipRect> clip) { m_clip = std::move(clip); }

void Container::setMask(Ref<Node> mask) { m_mask = std::move(mask); }

// Geometry

Node* Container::hit(Point local)
{
    if (!m_visible || !m_touchable || (m_clip && !m_clip->rect().contains(local)))
        return nullptr;
    // From the top down, so that the uppermost child wins.
    for (size_t i = m_children.size(); i-- > 0;) {
        Node& child = *m_children[i];
        // A node that serves as a mask is not drawn itself, so it cannot be hit either.
        if (!child.m_visible || !child.m_touchable || child.m_maskedCount > 0)
            continue;
        const Matrix& matrix = child.matrix();
        // With a scale of 0, for example, there is no way back to the child's units.
        if (!matrix.isInvertible())
            continue;
        if (Node* const target = child.hit(matrix.inverse().apply(local)))
            return target;
    }
    return nullptr;
}

Rect Container::measure() const { return boundsThrough(Matrix()); }

Rect Container::boundsThrough(const Matrix& matrix) const
{
    // The children are not walked in this case.
    if (hasBox())
        return Node::boundsThrough(matrix);
    std::optional<Rect> all;
    for (const Ref<Node>& child : m_children) {
        // Passes the combined matrix down instead of boxing at each level. A square of side 10
        // turned by 45 degrees in a container turned back by 45 keeps its 10 x 10; boxing twice
        // would give 20 x 20.
        const Rect bounds = child->boundsThrough(child->matrix().then(matrix));
        if (bounds.width > 0 || bounds.height > 0) // What has no size at all takes no room.
            all = all ? all->united(bounds) : bounds;
    }
    // An empty container still has a place: its origin, with no size.
    if (!all)
        return { matrix.tx, matrix.ty, 0, 0 };
    return m_clip ? all->intersection(matrix.applyToBounds(m_clip->rect())) : *all;
}
