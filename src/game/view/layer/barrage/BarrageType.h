#pragma once

// What a notice about the player's own luck tells of.
struct BarrageType {
    static constexpr int TYPE_HELL_PASS = 1; // Has no notice.
    static constexpr int TYPE_WAGER = 2; // A drawn hero {id, count}.
    static constexpr int TYPE_UNIVERSE = 3; // The reply to a collected hand, before it is applied.
};
