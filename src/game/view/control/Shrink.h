#pragma once

#include "game/view/control/C_TextField.h"

// That size, or a smaller one at which a plain text's line is no wider than that.
inline int fittingSize(const String& text, int size, double width)
{
    const double needed = measureText(text, { .size = static_cast<double>(size) }).width;
    return needed > width ? static_cast<int>(size * width / needed) : size;
}

inline void shrinkTo(C_TextField& label, double width)
{
    label.setFontSize(fittingSize(label.text(), label.fontSize(), width));
}
