#pragma once

#include "platform/display/Blend.h"
#include "platform/display/Geometry.h"
#include "platform/display/Touch.h"
#include "platform/value/Event.h"

class Container;
class Filter;
class Painter;
class Stage;

enum class Disposal { Keep, Dispose };

// What a node may offer to whoever walks a tree.
enum class NodeAction { Clear, Stop, Play };

// Something on the display tree. Lengths are design units, y points down, angles are radians.
// The virtual accessors can be overridden to report logical values; layouts and tweens go through them.
// Drawing, bounds, hits and point conversions use the stored values. Events: "added", "removed" (while parent
// and stage still stand), "touch" and "frame" (data: seconds since the last).
class Node : public EventTarget {
public:
    Node();
    ~Node() override;

    // Place
    virtual double x() const { return m_x; }
    virtual double y() const { return m_y; }
    virtual void setX(double x);
    virtual void setY(double y);
    void setPosition(double x, double y)
    {
        setX(x);
        setY(y);
    }
    double pivotX() const { return m_pivotX; }
    double pivotY() const { return m_pivotY; }
    void setPivot(double x, double y); // In own unscaled units.
    void setPivotX(double x) { setPivot(x, m_pivotY); }
    void setPivotY(double y) { setPivot(m_pivotX, y); }
    virtual double scaleX() const { return m_scaleX; }
    virtual double scaleY() const { return m_scaleY; }
    virtual void setScaleX(double scale);
    virtual void setScaleY(double scale);
    void setScale(double scale)
    {
        setScaleX(scale);
        setScaleY(scale);
    }
    double skewX() const { return m_skewX; }
    double skewY() const { return m_skewY; }
    void setSkewX(double angle);
    void setSkewY(double angle);
    double rotation() const { return m_rotation; }
    void setRotation(double angle);

    // Size: measured bounds in the parent, scale included. Setting it changes the scale and keeps its sign.
    virtual double width() const;
    virtual double height() const;
    virtual void setWidth(double width);
    virtual void setHeight(double height);
    double unscaledWidth() const { return measure().width; }
    double unscaledHeight() const { return measure().height; }

    // Looks
    double alpha() const { return m_alpha; }
    void setAlpha(double alpha); // Held to 0..1.
    virtual bool visible() const { return m_visible; }
    virtual void setVisible(bool isVisible);
    virtual bool touchable() const { return m_touchable; }
    virtual void setTouchable(bool isTouchable);
    virtual const String& blend() const { return m_blendText; }
    virtual void setBlend(std::string_view text); // See Blend.h.
    const Ref<Filter>& filter() const { return m_filter; }
    void setFilter(Ref<Filter> filter);
    bool showsHandCursor = false;

    String name;

    // Tree
    Container* parent() const { return m_parent; }
    Stage* stage() const { return m_stage; }
    Node& topmost(); // The node at the root of its tree, itself if it has no parent.
    int depth() const; // How many nodes stand above it.
    void removeFromParent(Disposal disposal = Disposal::Keep); // Through the parent's removeChild.

    // Drops listeners, pictures, tweens and delayed calls, and the children with theirs; the node stays in
    // its parent, ready to be filled again. Twice is harmless.
    virtual void dispose();

    // False when the node does not offer the action.
    virtual bool perform(NodeAction action);
    // Performs it on the node and everything below it, children first.
    static void performBelow(Node& node, NodeAction action);

    // Geometry, by stored values
    const Matrix& matrix() const; // Own units to the parent's.
    // Takes it apart into place, scale, skew and rotation; the pivot becomes 0.
    void setMatrix(const Matrix& matrix);
    Matrix matrixTo(const Node* ancestorOrRelative) const; // Null: to the top of its tree.
    Rect bounds(const Node* space) const; // Null: in own units.
    Point toGlobal(Point local) const;
    Point toLocal(Point global) const; // Through a scale of 0: far outside everything.
    // The topmost node under the point that takes touches; null if none does.
    virtual Node* hit(Point local);

    // The size of the content in own units, hidden children included. A container that overrides it also
    // overrides hasBox().
    virtual Rect measure() const = 0;
    // Draws the content in own units; transform, alpha, blend, filter, clip and mask are already set.
    virtual void draw(Painter& painter) = 0;

    const Blend& blendState() const { return m_blend; }
    Container* asContainer() const { return m_container; } // Null for a node without children of its own.

    const NumberProperty* numberProperty(std::string_view name) const override;

    // The short name of the class in dumps, such as "image".
    virtual std::string_view typeName() const { return "node"; }
    // What the player reads on it, and the name of the texture it shows; for dumps and tests.
    virtual String shownText() const { return {}; }
    virtual String shownTexture() const { return {}; }

    static size_t liveCount();

protected:
    EventTarget* bubbleParent() const override;
    void listeningChanged(std::string_view type, bool isListening) override;
    // Setting its size changes the box and leaves the scale: slices, text, scroll containers.
    virtual bool hasBox() const { return false; }
    virtual void setBox(double, double) { }
    // The bounds after the matrix, which leads from own units to those asked for.
    virtual Rect boundsThrough(const Matrix& matrix) const;

    double m_x = 0, m_y = 0;
    double m_pivotX = 0, m_pivotY = 0;
    double m_scaleX = 1, m_scaleY = 1;
    double m_skewX = 0, m_skewY = 0;
    double m_rotation = 0;
    double m_alpha = 1;
    bool m_visible = true;
    bool m_touchable = true;

private:
    friend class Container;
    friend class Stage;
    friend class Painter;
    friend class MaskHold;

    // Around draw(): the clip and the mask of a container.
    virtual void drawInside(Painter& painter) { draw(painter); }

    void place(double& field, double value);
    Matrix placed(double scaleX, double scaleY) const;
    void enterStage(Stage* stage); // With everything below; null: leaves it.
    void announceAdded();
    void announceRemoved();

    mutable Matrix m_matrix;
    mutable bool m_isMatrixStale = false;
    Blend m_blend;
    String m_blendText = "auto";
    Ref<Filter> m_filter;
    Container* m_parent = nullptr;
    Stage* m_stage = nullptr;
    Container* m_container = nullptr; // Itself, if it is one.
    uint32_t m_attachment = 0; // Counts its stays with parents.
    bool m_isAnnounced = false; // Had "added" and not yet "removed".
    bool m_hearsFrame = false;
    uint64_t m_frameEntry = 0; // Its place among the stage's frame listeners; 0: none.
    int m_maskedCount = 0; // Containers that it masks; while there are any it isn't drawn itself.
};
