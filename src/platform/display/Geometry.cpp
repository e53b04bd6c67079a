#include "platform/display/Geometry.h"

Rect Matrix::applyToBounds(const Rect& rect) const
{
    // Each side of the result gets the corner that lies farthest out; no need to walk all four.
    const double acrossX = a * rect.width, downX = c * rect.height;
    const double acrossY = b * rect.width, downY = d * rect.height;
    const Point corner = apply({ rect.x, rect.y });
    return { corner.x + std::min(acrossX, 0.0) + std::min(downX, 0.0),
        corner.y + std::min(acrossY, 0.0) + std::min(downY, 0.0), std::abs(acrossX) + std::abs(downX),
        std::abs(acrossY) + std::abs(downY) };
}
