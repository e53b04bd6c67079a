#pragma once

#include "platform/display/Node.h"

#include <functional>
#include <vector>

// A clip's rectangle in the container's own units. Shared: changed fields show at the next drawing, tweens
// included.
class ClipRect final : public Object {
public:
    ClipRect(double x, double y, double width, double height)
        : x(x)
        , y(y)
        , width(width)
        , height(height)
    {
    }
    double x, y, width, height; // A negative width covers the span left of x; size 0 shows nothing.

    Rect rect() const;
    const NumberProperty* numberProperty(std::string_view name) const override;
};

// A container's mask. The node knows that it serves as one.
class MaskHold {
public:
    MaskHold() = default;
    MaskHold(const MaskHold&) = delete;
    MaskHold& operator=(const MaskHold&) = delete;
    ~MaskHold() { *this = Ref<Node>(); }
    MaskHold& operator=(Ref<Node> node)
    {
        if (node)
            ++node->m_maskedCount;
        if (m_node)
            --m_node->m_maskedCount;
        m_node = std::move(node);
        return *this;
    }
    const Ref<Node>& node() const { return m_node; }
    operator const Ref<Node>&() const { return m_node; }
    Node* operator->() const { return m_node.get(); }
    explicit operator bool() const { return static_cast<bool>(m_node); }

private:
    Ref<Node> m_node;
};

// A node with children; index 0 is the bottom. It has no area of its own.
class Container : public Node {
public:
    Container();
    ~Container() override;

    // An override of addChild places its children with addChildAt and is not entered again.
    virtual void addChild(Ref<Node> child);
    virtual void addChildAt(Ref<Node> child, int index); // The index is held to 0..count.
    virtual void removeChild(Node& child, Disposal disposal = Disposal::Keep); // A stranger is left alone.
    void removeChildAt(int index, Disposal disposal = Disposal::Keep);
    void removeChildren(Disposal disposal = Disposal::Keep);
    void setChildIndex(Node& child, int index);
    int childIndex(const Node& child) const; // -1 for a stranger.
    Node* childAt(int index) const; // Null out of range.
    Node* childByName(std::string_view name) const; // The first match among the direct children.
    template <class T> T* childByName(std::string_view name) const
    {
        return dynamic_cast<T*>(childByName(name));
    }
    bool contains(const Node& node) const; // At any depth; itself too.
    int childCount() const { return static_cast<int>(m_children.size()); }
    // A copy: safe to walk while children come and go.
    std::vector<Ref<Node>> children() const { return m_children; }
    void sortChildren(
        const std::function<double(Node&, Node&)>& compare); // Stable; below 0: the first goes lower.

    void setClip(Ref<ClipRect> clip);
    const Ref<ClipRect>& clip() const { return m_clip; }

    // Draws the container only where the mask has pixels. The mask is not drawn itself; without a parent its
    // transform counts in the container's space.
    void setMask(Ref<Node> mask);
    const Ref<Node>& mask() const { return m_mask.node(); }

    // A hint for speed; the screen always shows the live children.
    void flatten() { m_isFlattened = true; }
    void unflatten() { m_isFlattened = false; }
    bool isFlattened() const { return m_isFlattened; }

    void dispose() override;
    Node* hit(Point local) override;
    Rect measure() const override;
    void draw(Painter& painter) override;
    std::string_view typeName() const override { return "container"; }

    // For walking without a copy, where nothing changes the children.
    const std::vector<Ref<Node>>& childrenView() const { return m_children; }

protected:
    Rect boundsThrough(const Matrix& matrix) const override;

private:
    friend class Node;
    friend class Stage;

    void drawInside(Painter& painter) override;
    void take(Node& child, Disposal disposal); // What every removal ends in.
    void place(Node& child, int index);

    std::vector<Ref<Node>> m_children;
    Ref<ClipRect> m_clip;
    MaskHold m_mask;
    bool m_isFlattened = false;
};
