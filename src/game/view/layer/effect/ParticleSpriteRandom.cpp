/*
 * Fills particle records with random values. getRndAttrs() picks a texture and a description, and
 * extraRndAttrs() adds overrides under "ep": each entry of the tables below is drawn on its own,
 * then the kind of emitter and the blend. The values land in the record that is passed in.
 */
#include "game/utils/Tools.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "platform/app/Random.h"

// Random particles, for the developers' console.

namespace {

struct Chance {
    std::string_view key;
    double probability;
    double range, start; // From start up to start + range.
};

constexpr Chance kLooks[] {
    { "life", 0.2, 10, 1 },
    { "lifev", 0.1, 5, 1 },
    { "s1", 0.2, 150, 1 },
    { "s1v", 0.1, 100, 1 },
    { "s2", 0.2, 150, 1 },
    { "s2v", 0.1, 100, 1 },
    { "asp1", 0.5, 5, 0 },
    { "asp1v", 0.1, 3, 0 },
    { "asp2", 0.1, 3, 0 },
    { "asp2v", 0.1, 3, 0 },
    { "ea", 0.2, 6.28, 0 },
    { "r1", 0.2, 6.28, 0 },
    { "r2", 0.2, 6.28, 0 },
    { "eav", 0.1, 6.28, 0 },
    { "r1v", 0.1, 6.28, 0 },
    { "r2v", 0.1, 6.28, 0 },
};
// For emitters of type 0; kCircling below is for type 1.
constexpr Chance kFlying[] {
    { "exv", 0.1, 100, 0 },
    { "eyv", 0.1, 100, 0 },
    { "s", 0.1, 200, 0 },
    { "sv", 0.1, 100, 0 },
    { "gx", 0.1, 100, -50 },
    { "gy", 0.1, 100, -50 },
};
constexpr Chance kCircling[] {
    { "maxr", 0.1, 100, 0 },
    { "maxrv", 0.1, 100, 0 },
    { "minr", 0.1, 200, 0 },
    { "minrv", 0.1, 100, 0 },
    { "rps", 0.1, 100, -50 },
    { "rpsv", 0.1, 100, -50 },
};
constexpr Chance kAccelerations[] {
    { "ra", 0.1, 100, -50 },
    { "rav", 0.1, 40, 0 },
    { "ta", 0.1, 100, -50 },
    { "tav", 0.1, 40, 0 },
};

// With 0.2, a draw above 0.8 counts.
bool happens(double probability) { return randomUnit() > 1 - probability; }

void choose(const Value& overrides, std::span<const Chance> chances)
{
    for (const Chance& chance : chances)
        if (happens(chance.probability))
            overrides.set(chance.key, roundTo(chance.range * randomUnit() + chance.start, 1));
}

void chooseBlend(const Value& overrides)
{
    struct Factors {
        int above; // Of a draw from 0 to 100.
        int source, destination;
    };
    // The bounds must fall from entry to entry, since the first one below the draw wins: 80 is not
    // above 95 but is above 75, which gives 1 and 13.
    static constexpr Factors kFactors[] { { 95, 3, 13 }, { 75, 1, 13 }, { 70, 3, 5 }, { 62, 1, 1 },
        { 60, 0, 13 }, { 50, 4, 13 }, { 40, 3, 1 }, { 30, 1, 12 } };
    static constexpr int kAny[] { 0, 1, 2, 3, 4, 12, 13, 14 };

    const int number = Tools::getRandom(0, 100);
    const auto factors = std::find_if(std::begin(kFactors), std::end(kFactors),
        [number](const Factors& factors) { return number > factors.above; });
    if (factors != std::end(kFactors)) {
        overrides.set("bfs", factors->source);
        // From 21 to 30 no entry matches and both factors are drawn freely; at 20 or less the
        // blend of the description stays.
        overrides.set("bfd", factors->destination);
    } else if (number > 20) {
        overrides.set("bfs", kAny[Tools::getRandom(0, 7)]);
        overrides.set("bfd", kAny[Tools::getRandom(0, 7)]);
    }
}

}

Value ParticleSprite::getRndAttrs()
{
    return Value::record({ { "id", getRndTextureName() }, { "xml", getRndXmlName() } });
}

// The upper bounds here and below are the last indices of the lists and must change with their
// lengths.
String ParticleSprite::getRndTextureName() { return TEXTURE_LIST[Tools::getRandom(0, 31)]; }
String ParticleSprite::getRndXmlName() { return XML_LIST[Tools::getRandom(0, 13)]; }

Value ParticleSprite::extraRndAttrs(const Value& attrs)
{
    if (!attrs["ep"].isRecord())
        attrs.set("ep", Value::record());
    // Shares its record with attrs, so what is set here shows up in the value that is returned.
    const Value overrides = attrs["ep"];
    if (happens(0.2))
        overrides.set("maxp", static_cast<int>(200 * randomUnit() + 5));
    choose(overrides, kLooks);
    // Up to 50 the description keeps its type, 51 to 70 circles and anything higher flies.
    const int kind = Tools::getRandom(0, 100);
    if (kind > 50) {
        const bool isCircling = kind <= 70;
        overrides.set("et", isCircling ? 1 : 0);
        choose(overrides, isCircling ? std::span<const Chance>(kCircling) : kFlying);
        choose(overrides, kAccelerations);
    }
    chooseBlend(overrides);
    return attrs;
}
