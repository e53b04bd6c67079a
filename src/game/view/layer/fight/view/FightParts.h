#pragma once

#include "platform/display/Container.h"

#include <optional>

// What the parts of the battle screen are built from.

// Plays a row of the effect table in battle time; null when there is none. Without a place it keeps its own.
Ref<Node> addFightEffect(const String& id, Container& parent, std::optional<Point> place = {});

// Takes the node off the screen for good and forgets it.
void discardNode(Node* node);
template <class T> void discard(Ref<T>& node) { discardNode(std::exchange(node, nullptr).get()); }
