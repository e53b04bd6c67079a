#pragma once

#include "game/utils/TestOverrides.h"

// The developers' console.
class EffectTest {
public:
    static constexpr int kEffects = TestOverrides::Effects;
    static constexpr int kSkills = TestOverrides::Skills;
    static constexpr int kFightConfig = TestOverrides::FightConfig;

    // What the console holds in place of the configuration's row; always none in builds for players.
    static Value getTestObject(int mode, const String& key) { return TestOverrides::find(mode, key); }

    // Kinds of random effect records
    static constexpr int kAnyKind = -1, kParticles = 0, kSkeleton = 1, kFigure = 2, kImage = 3, kGroup = 4;
    static Value getRndAttrs(int kind = kAnyKind); // EffectTestRandom.cpp
};
