#pragma once

#include "platform/display/Geometry.h"
#include "platform/value/Value.h"

#include <optional>

// What the tutorial does with a running battle. Without one there are no units, and nothing to pause.
namespace GuideBattle {

constexpr int kOwnSide = 1, kBothSides = -1;

bool isOn();
void pause();
void resume();
void exit();

// Units are looked for among the living on the field; without an id any of the side will do.
std::optional<Rect> bodyOf(const String& id, int side);
void animate(const String& id, int side); // It moves although the battle is paused.

}
