#pragma once

#include <cstdint>

// Division of whole numbers that come from outside: by 0 they give 0, and what leaves 32 bits wraps.
constexpr int32_t wholeQuotient(int32_t number, int32_t divisor)
{
    return divisor ? static_cast<int32_t>(int64_t { number } / divisor) : 0;
}

constexpr int32_t wholeRemainder(int32_t number, int32_t divisor)
{
    return divisor ? static_cast<int32_t>(int64_t { number } % divisor) : 0;
}
