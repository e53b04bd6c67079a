#pragma once

#include "platform/value/Value.h"

#include <algorithm>
#include <limits>

// Amounts can be larger than what the game counts in; those stop at the greatest number.
inline int amountToInt(double amount)
{
    return numberToInt(std::min<double>(amount, std::numeric_limits<int>::max()));
}
