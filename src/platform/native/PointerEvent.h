#pragma once

#include "platform/display/Node.h"

// What a finger or the mouse does on the native layer. Raised on the topmost node under it that takes input,
// bubbling up to the layer's root, which hears all of them wherever the finger is: over the tree the root is
// the target.
class PointerEvent final : public Event {
public:
    static constexpr std::string_view kPress = "press";
    static constexpr std::string_view kMove = "move"; // Also of a mouse without a button pressed.
    static constexpr std::string_view kRelease = "release";
    static constexpr std::string_view kClick = "click"; // After a release on the node that was pressed.
    static constexpr std::string_view kEnter = "enter";
    static constexpr std::string_view kLeave = "leave";

    PointerEvent(std::string_view type, int id, Point position, bool isPressed)
        : Event(type)
        , id(id)
        , position(position)
        , isPressed(isPressed)
    {
        bubbles = true;
    }

    int id; // 0 is the mouse.
    Point position; // In window pixels.
    bool isPressed;

    Point positionIn(const Node& space) const { return space.toLocal(position); }
};
