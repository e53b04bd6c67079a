#pragma once

#include "platform/display/Geometry.h"

#include <cmath>

// A finger that has moved further on either axis drags, and does not tap.
inline bool isWithinTap(Point finger, Point pressedAt)
{
    constexpr double kReach = 30;
    return std::abs(finger.x - pressedAt.x) <= kReach && std::abs(finger.y - pressedAt.y) <= kReach;
}
