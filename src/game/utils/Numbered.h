#pragma once

#include "game/utils/Tools.h"

// The name of one picture of a series: "ui_bg_rank_" and 2 give "ui_bg_rank_0002".
inline String numbered(std::string_view series, const Value& number)
{
    return String(series) + Tools::fillString(number, 4);
}

// Of a series of two, where true picks the second.
String numbered(std::string_view series, std::same_as<bool> auto isSecond)
{
    return numbered(series, isSecond ? 1 : 0);
}
