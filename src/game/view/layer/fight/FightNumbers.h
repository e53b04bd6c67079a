#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

// The number rules of battles. Rounding up is Tools::toCeil, stable sorting is sortWith.

inline constexpr int kNoValue = std::numeric_limits<int32_t>::min(); // Also: leave it as it is.
inline constexpr int kHeld = std::numeric_limits<int32_t>::max(); // Also: out of reach.

// What a whole-number field stores: cut toward zero and held within 32 bits; what is no number gives 0.
// Sums and products of figures from outside go through here, as doubles, so that they cannot overflow.
inline int i32(double number)
{
    return std::isnan(number) ? 0 : static_cast<int>(std::clamp<double>(number, kNoValue, kHeld));
}

// Halves go up.
inline int closest(double number) { return i32(std::floor(number + 0.5)); }
