/*
 * Fills particle settings from short text keys, found in an XML description or in a record of
 * overrides. Both go the same way: read copies the attributes into a record and calls apply on
 * default settings, and apply walks two tables that tie keys to fields, then takes the few
 * remaining keys one by one. What gives no usable number leaves its field untouched, so apply can
 * be called again on the same settings to change just some of them.
 */
#include "platform/particle/Particles.h"
#include "platform/value/Value.h"

namespace {

using Settings = ParticleSettings;

constexpr double kFar = 1e6; // Beyond it no number makes sense.

// A function rather than a pointer to member, because most fields lie one level deeper, as
// emitterX.value does, where a single pointer to member can't reach.
struct Key {
    std::string_view name;
    double& (*field)(Settings&);
};

// A new setting of type double needs no more than a line here; apply finds it by walking the
// table.
constexpr Key kNumbers[] {
    { "ex", [](Settings& settings) -> double& { return settings.emitterX.value; } },
    { "exv", [](Settings& settings) -> double& { return settings.emitterX.variance; } },
    { "ey", [](Settings& settings) -> double& { return settings.emitterY.value; } },
    { "eyv", [](Settings& settings) -> double& { return settings.emitterY.variance; } },
    { "life", [](Settings& settings) -> double& { return settings.lifespan.value; } },
    { "lifev", [](Settings& settings) -> double& { return settings.lifespan.variance; } },
    { "s1", [](Settings& settings) -> double& { return settings.startSize.value; } },
    { "s1v", [](Settings& settings) -> double& { return settings.startSize.variance; } },
    { "s2", [](Settings& settings) -> double& { return settings.endSize.value; } },
    { "s2v", [](Settings& settings) -> double& { return settings.endSize.variance; } },
    { "asp1", [](Settings& settings) -> double& { return settings.startAspect.value; } },
    { "asp1v", [](Settings& settings) -> double& { return settings.startAspect.variance; } },
    { "asp2", [](Settings& settings) -> double& { return settings.endAspect.value; } },
    { "asp2v", [](Settings& settings) -> double& { return settings.endAspect.variance; } },
    { "ea", [](Settings& settings) -> double& { return settings.angle.value; } },
    { "eav", [](Settings& settings) -> double& { return settings.angle.variance; } },
    { "s", [](Settings& settings) -> double& { return settings.speed.value; } },
    { "sv", [](Settings& settings) -> double& { return settings.speed.variance; } },
    { "r1", [](Settings& settings) -> double& { return settings.startRotation.value; } },
    { "r1v", [](Settings& settings) -> double& { return settings.startRotation.variance; } },
    { "r2", [](Settings& settings) -> double& { return settings.endRotation.value; } },
    { "r2v", [](Settings& settings) -> double& { return settings.endRotation.variance; } },
    { "gx", [](Settings& settings) -> double& { return settings.gravityX; } },
    { "gy", [](Settings& settings) -> double& { return settings.gravityY; } },
    { "ra", [](Settings& settings) -> double& { return settings.radialAcceleration.value; } },
    { "rav", [](Settings& settings) -> double& { return settings.radialAcceleration.variance; } },
    { "ta", [](Settings& settings) -> double& { return settings.tangentialAcceleration.value; } },
    { "tav", [](Settings& settings) -> double& { return settings.tangentialAcceleration.variance; } },
    { "maxr", [](Settings& settings) -> double& { return settings.maxRadius.value; } },
    { "maxrv", [](Settings& settings) -> double& { return settings.maxRadius.variance; } },
    { "minr", [](Settings& settings) -> double& { return settings.minRadius.value; } },
    { "minrv", [](Settings& settings) -> double& { return settings.minRadius.variance; } },
    { "rps", [](Settings& settings) -> double& { return settings.turnPerSecond.value; } },
    { "rpsv", [](Settings& settings) -> double& { return settings.turnPerSecond.variance; } },
};

constexpr std::pair<std::string_view, Settings::Color Settings::*> kColors[] {
    { "co1", &Settings::startColor },
    { "co1v", &Settings::startColorVariance },
    { "co2", &Settings::endColor },
    { "co2v", &Settings::endColorVariance },
};

// What is no number leaves the setting as it is.
void take(const Value& value, double& setting)
{
    // A missing value becomes NaN, and NaN fails the comparison below just as infinity and numbers
    // beyond kFar do. One test thus covers all that must leave the setting alone.
    const double number = value.isNone() ? NAN : value.toNumber();
    if (std::abs(number) <= kFar)
        setting = number;
}

void take(const Value& value, int& setting)
{
    // Starts from the present setting, so a refused value writes the same number back. The limit
    // of kFar also keeps the cast within the range of int. Fractions are cut off: 12.7 becomes 12.
    double number = setting;
    take(value, number);
    setting = static_cast<int>(number);
}

void take(const Value& value, Settings::Color& color)
{
    // Reads up to four parts in the order red, green, blue, alpha. An empty part keeps its old
    // value: "1,,0.5" sets red to 1 and blue to 0.5 and leaves green and alpha alone. After the
    // last part comma equals the size, and erase then simply empties the text.
    String text = value.toText();
    for (double* const part : { &color.red, &color.green, &color.blue, &color.alpha }) {
        const size_t comma = std::min(text.find(','), text.size());
        if (comma > 0)
            take(Value(text.substr(0, comma)), *part);
        text.erase(0, comma + 1);
    }
}

}

ParticleSettings ParticleSettings::read(const XmlNode& description)
{
    const Value record = Value::record();
    for (const auto& [name, text] : description.attributes)
        record.set(name, text);
    ParticleSettings settings;
    settings.apply(record);
    return settings;
}

void ParticleSettings::apply(const Value& overrides)
{
    for (const Key& key : kNumbers)
        take(overrides[key.name], key.field(*this));
    for (const auto& [name, color] : kColors)
        take(overrides[name], this->*color);
    // Passes through an int so that a missing key keeps the present kind: true goes in as 1 and
    // comes back as true. A given number other than 1 turns the radial kind off.
    int type = isRadial;
    take(overrides["et"], type);
    isRadial = type == 1;
    take(overrides["maxp"], maxParticles);
    take(overrides["bfs"], sourceFactor);
    take(overrides["bfd"], destinationFactor);
}
