#pragma once

#include "game/utils/Tools.h"
#include "platform/display/Container.h"
#include "platform/display/Slices.h"

// A picture drawn out to the width of the box; its two ends keep their shape, and it keeps its own height.
inline Ref<ThreeSlice> placeStrip(Container& parent, const String& texture, double endWidth, const Rect& box)
{
    const auto strip = Tools::getThreeSliceImage(texture, endWidth, 0, box.x, box.y);
    strip->setWidth(box.width);
    parent.addChild(strip);
    return strip;
}
