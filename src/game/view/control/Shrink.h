#pragma once

#include "game/view/control/C_TextField.h"

// Smaller letters for a plain text whose line would be wider than that.
inline void shrinkTo(C_TextField& label, double width)
{
    const auto size = static_cast<double>(label.fontSize());
    const double needed = measureText(label.text(), { .size = size }).width;
    if (needed > width)
        label.setFontSize(static_cast<int>(size * width / needed));
}
