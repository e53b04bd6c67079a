#pragma once

#include "platform/value/Value.h"

// One card of a draw.
struct Drawn {
    String id;
    int num = 0;

    bool isHero() const;
    Drawn asReceived() const; // A hero whom the player owns comes as fragments.
};

// The pairs of a map {id: count}, or of a list of such maps, in order.
std::vector<Drawn> drawnOf(const Value& rewards);
