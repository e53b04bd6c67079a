#pragma once

#include "platform/display/Geometry.h"
#include "platform/value/Event.h"

class Node;

enum class TouchPhase { Hover, Began, Moved, Stationary, Ended };

// One finger or the mouse. It keeps the target on which it began until it ends.
class Touch final : public Object {
public:
    int id = 0;
    TouchPhase phase = TouchPhase::Hover;
    Point global; // In the stage's units.
    Point previousGlobal;
    double timeMs = 0; // Since the application started.
    Ref<Node> target;
    bool isBrokenOff = false; // Ended because the tree stopped: holds and drags stop, tap handlers skip it.

    Point position(const Node& space) const;
    Point previousPosition(const Node& space) const;
    // Its target is the node or lay below it when the touch began; so it stays when the target has left the
    // stage.
    bool isOn(const Node& node) const;

private:
    friend class Stage;
    std::vector<Ref<Node>> m_chain; // The target and its ancestors.
};

// Raised with type "touch" on the target and then up its ancestors, once for all fingers that changed
// together. It tells every open touch; a node that the mouse has just left hears it too, then without a touch
// on the node.
class TouchEvent final : public Event {
public:
    static constexpr std::string_view kType = "touch";
    explicit TouchEvent(std::vector<Ref<Touch>> touches);

    const std::vector<Ref<Touch>>& touches() const { return m_touches; }
    // The first touch on or below the node; null when there is none.
    Ref<Touch> touch(const Node& node) const;
    Ref<Touch> touch(const Node& node, TouchPhase phase) const;
    std::vector<Ref<Touch>> touches(const Node& node, TouchPhase phase) const;

private:
    std::vector<Ref<Touch>> m_touches;
};
