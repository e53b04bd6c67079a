#include "game/view/control/C_NativeText.h"

C_NativeText::C_NativeText(
    double width, double height, int fontSize, double x, double y, uint32_t color, bool multiline)
    : TextInput(width, height, fontSize, x, y, color, multiline ? Lines::Several : Lines::One)
{
}
