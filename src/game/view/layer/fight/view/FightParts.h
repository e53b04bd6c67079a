#pragma once

#include "platform/display/Container.h"

#include <optional>

class C_Button;

// What the parts of the battle screen are built from.

// Plays a row of the effect table; null when there is none. Without a place it keeps its own.
Ref<Node> addFightEffect(const String& id, Container& parent, std::optional<Point> place = {});

// With its top left corner at the place, or centred on it.
enum class ButtonAnchor : uint8_t { Corner, Centre };
Ref<C_Button> addFightButton(Container& parent, const String& text, const String& skin, Point place,
    const Callback<void()>& onPress, ButtonAnchor anchor = ButtonAnchor::Corner);

// Takes the node off the screen for good and forgets it.
void discardNode(Node* node);
template <class T> void discard(Ref<T>& node) { discardNode(std::exchange(node, nullptr).get()); }
