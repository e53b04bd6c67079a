#pragma once

#include "platform/display/Container.h"
#include "platform/value/Callback.h"

struct TouchRule {
    const Node* endsOn = nullptr; // Lies around the area; null for the area itself.
    bool isTap = false; // The finger stays near its start.
};

// Not seen. A touch counts that begins in the box, scrolls nothing and ends by the rule.
Ref<Node> placeTouchArea(Container& parent, const Rect& box, Callback<void()> onTouch, TouchRule rule = {});
