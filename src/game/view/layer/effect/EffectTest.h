#pragma once

#include "platform/value/Value.h"

// The developers' console.
class EffectTest {
public:
    enum Mode { kEffects = 0, kSkills = 1 };

    // What the console holds in place of the configuration's row; none in builds for players.
    static Value getTestObject(int, const String&) { return {}; }
};
