/*
 * Turns the name of an easing into a function from progress to eased progress; its curves start at
 * 0 and end at 1 but may leave that range in between. Only a few basic curves are written out, and
 * templates mirror and join them into the other forms. A table pairs them with names in small
 * letters without underscores. Both public functions search it through findCurve, which gives null
 * for a name it does not hold.
 */
#include "platform/display/Easing.h"

#include "platform/app/Log.h"

#include <numbers>

namespace {

using Curve = double (*)(double);

double linear(double t) { return t; }

double cubicIn(double t) { return t * t * t; }

double quarticIn(double t) { return t * t * t * t; }

// Stays below 0 until t is about 0.63 (1.70158 / 2.70158), then climbs to 1.
double backIn(double t)
{
    constexpr double kOvershoot = 1.70158;
    return t * t * ((kOvershoot + 1) * t - kOvershoot);
}

double elasticIn(double t)
{
    constexpr double kPeriod = 0.3;
    // Keeps the ends exact: at 0 the formula would give about -0.0005.
    if (t <= 0 || t >= 1)
        return t;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - kPeriod / 4) * 2 * std::numbers::pi / kPeriod);
}

double bounceOut(double t)
{
    constexpr double kSteepness = 7.5625, kUnit = 2.75;
    if (t < 1 / kUnit)
        return kSteepness * t * t;
    // The later pieces are the same parabola, moved so that neighbours meet at 1: at t = 2 / 2.75
    // the second gives 7.5625 x (0.5 / 2.75) squared + 0.75 = 1.
    const double middle = t < 2 / kUnit ? 1.5 : t < 2.5 / kUnit ? 2.25 : 2.625;
    const double height = t < 2 / kUnit ? 0.75 : t < 2.5 / kUnit ? 0.9375 : 0.984375;
    t -= middle / kUnit;
    return kSteepness * t * t + height;
}

double bounceIn(double t) { return 1 - bounceOut(1 - t); }

// The other forms follow from the way in.
template <Curve in> double out(double t) { return 1 - in(1 - t); }

template <Curve in> double inOut(double t) { return t < 0.5 ? in(2 * t) / 2 : out<in>(2 * t - 1) / 2 + 0.5; }

template <Curve in> double outIn(double t) { return t < 0.5 ? out<in>(2 * t) / 2 : in(2 * t - 1) / 2 + 0.5; }

constexpr std::pair<std::string_view, Curve> kEasings[] {
    { "linear", linear },
    { "easein", cubicIn },
    { "easeout", out<cubicIn> },
    { "easeinout", inOut<cubicIn> },
    { "easeoutin", outIn<cubicIn> },
    { "easeinback", backIn },
    { "easeoutback", out<backIn> },
    { "easeinoutback", inOut<backIn> },
    { "easeoutinback", outIn<backIn> },
    { "easeinelastic", elasticIn },
    { "easeoutelastic", out<elasticIn> },
    { "easeinoutelastic", inOut<elasticIn> },
    { "easeoutinelastic", outIn<elasticIn> },
    { "easeinbounce", bounceIn },
    { "easeoutbounce", out<bounceIn> },
    { "easeinoutbounce", inOut<bounceIn> },
    { "easeoutinbounce", outIn<bounceIn> },
    { "easeinquart", quarticIn },
};

Curve findCurve(std::string_view name)
{
    const auto matches = [name](std::string_view known) {
        size_t place = 0;
        for (const char letter : name) {
            if (letter == '_')
                continue;
            const char lower
                = letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
            // The length is tested first, so a longer name never reads past the end of the known
            // one.
            if (place == known.size() || known[place++] != lower)
                return false;
        }
        // Without this a mere beginning such as "ease" would pass for "easein".
        return place == known.size();
    };
    for (const auto& [known, curve] : kEasings)
        if (matches(known))
            return curve;
    return nullptr;
}

}

bool hasEasing(std::string_view name) { return findCurve(name); }

Easing easingByName(std::string_view name)
{
    if (const Curve curve = findCurve(name))
        return curve;
    logLine("tween", "unknown easing: " + std::string(name.substr(0, 64)));
    return linear;
}
