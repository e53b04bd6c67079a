#pragma once

#include "platform/display/Tween.h"

// From where the property stands to the value and back, a second each way, without end.
inline void sway(Object& target, const char* property, double to, std::string_view easing = "easeInOut")
{
    Tween::to(target, 1, { { property, to } }, { .easing = easing, .repeatCount = 0, .reverses = true });
}
