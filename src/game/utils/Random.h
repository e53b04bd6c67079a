#pragma once

#include "platform/value/Division.h"

// The seeded random numbers of battles: two streams that never touch each other. Only the battle draws here,
// or its replays would differ; everything else takes randomUnit().
class Random final {
public:
    Random() = delete;

    static constexpr int64_t NUM_1 = 239641;
    static constexpr int64_t NUM_2 = 6700417;
    static constexpr int64_t NUM_3 = 9991;

    static inline int32_t seed = 82684;
    static inline int32_t seed2 = 82684;
    static inline int32_t seedNum = 0; // Draws of the first stream since a battle seeded it.

    static int32_t getRandom(int32_t mod = 1000)
    {
        ++seedNum;
        return draw(seed, mod);
    }
    static int32_t getRandom2(int32_t mod = 1000) { return draw(seed2, mod); }

private:
    static int32_t draw(int32_t& state, int32_t mod)
    {
        state = static_cast<int32_t>((state * NUM_3 + NUM_2) % NUM_1);
        return wholeRemainder(state, mod);
    }
};
