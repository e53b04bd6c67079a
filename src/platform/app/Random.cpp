/*
 * Draws from the replacement source while one is set, otherwise from a generator that is seeded
 * once, at its first use.
 */
#include "platform/app/Random.h"

#include <random>

namespace {

std::function<double()>& replacement()
{
    static std::function<double()> source;
    return source;
}

}

double randomUnit()
{
    if (replacement())
        return replacement()();
    static std::mt19937_64 generator(std::random_device {}());
    return static_cast<double>(generator() >> 11) * 0x1p-53; // All 53 bits that a double keeps below 1.
}

void setRandomSource(std::function<double()> source) { replacement() = std::move(source); }
