/*
 * Turns the settings of the filters into the FilterEffect that the renderer reads. The colour
 * matrix gathers its adjustments by multiplying them into one matrix, while glow and shadow keep
 * plain fields and share one conversion, the shadow adding an offset. Each effect() builds its
 * result afresh from the present values, so nothing has to be told of a change. Glow and shadow
 * also offer their numbers by name, through constant tables of getters and setters.
 */
#include "platform/display/Filter.h"

#include <numbers>

namespace {

// What each colour adds to how bright a pixel looks.
constexpr double kRed = 0.299, kGreen = 0.587, kBlue = 0.114;

// A table of numbers that tweens reach by name.
template <class T> struct Property {
    std::string_view name;
    NumberProperty property;
};
// Makes the getter and setter of one field. The casts are unchecked, so the object passed in must
// really be a T.
template <auto Member, class T> constexpr NumberProperty member()
{
    return { [](const Object& object) -> double { return static_cast<const T&>(object).*Member; },
        [](Object& object, double value) { static_cast<T&>(object).*Member = value; } };
}
// Names must match exactly, letter case included; null means there is no such property. The
// pointer leads into the caller's table, which therefore has to be static.
template <class T, size_t N>
const NumberProperty* find(const Property<T> (&properties)[N], std::string_view name)
{
    for (const auto& candidate : properties)
        if (candidate.name == name)
            return &candidate.property;
    return nullptr;
}

// Unpacks the colour from 0xRRGGBB into parts from 0 to 1, so 0xFFFF00 becomes 1, 1, 0. Negative
// settings count as 0; there is no upper limit here.
FilterEffect glow(uint32_t rgb, double alpha, double blurX, double blurY, double strength)
{
    FilterEffect effect { FilterEffect::Kind::Glow };
    effect.red = ((rgb >> 16) & 255) / 255.0f;
    effect.green = ((rgb >> 8) & 255) / 255.0f;
    effect.blue = (rgb & 255) / 255.0f;
    effect.alpha = static_cast<float>(std::max(alpha, 0.0));
    effect.blurX = static_cast<float>(std::max(blurX, 0.0));
    effect.blurY = static_cast<float>(std::max(blurY, 0.0));
    effect.strength = static_cast<float>(std::max(strength, 0.0));
    return effect;
}

}

// Multiplies as if both matrices had a fifth row 0 0 0 0 1, which is why only the offset column
// starts from next's own offset. Brightness 0.1 and then contrast 0.5 gives the offset -64 + 1.5 x
// 25.5 = -25.75.
void ColorMatrixFilter::concat(const Values& next)
{
    // Kept apart because the old values are read until the last sum is done.
    Values result;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 5; ++column) {
            double sum = column == 4 ? next[row * 5 + 4] : 0;
            for (int i = 0; i < 4; ++i)
                sum += next[row * 5 + i] * m_values[i * 5 + column];
            result[row * 5 + column] = sum;
        }
    m_values = result;
}

void ColorMatrixFilter::adjustBrightness(double amount)
{
    const double offset = amount * 255;
    concat({ 1, 0, 0, 0, offset, 0, 1, 0, 0, offset, 0, 0, 1, 0, offset, 0, 0, 0, 1, 0 });
}

void ColorMatrixFilter::adjustContrast(double amount)
{
    // The offset holds the middle in place: for 0.5, 128 x 1.5 - 64 is 128 again. At -1 the scale
    // is 0 and every colour becomes 128.
    const double scale = amount + 1, offset = 128 * (1 - scale);
    concat({ scale, 0, 0, 0, offset, 0, scale, 0, 0, offset, 0, 0, scale, 0, offset, 0, 0, 0, 1, 0 });
}

void ColorMatrixFilter::adjustSaturation(double amount)
{
    // The three weights add up to 1, so each row does too and greys stay as they are. At -1 the
    // rows are equal, each giving the weighted brightness.
    const double own = amount + 1, grey = -amount;
    const double red = grey * kRed, green = grey * kGreen, blue = grey * kBlue;
    concat({ red + own, green, blue, 0, 0, red, green + own, blue, 0, 0, red, green, blue + own, 0, 0, 0, 0,
        0, 1, 0 });
}

// Turns the colours around the axis of greys, keeping the brightness.
void ColorMatrixFilter::adjustHue(double amount)
{
    const double angle = amount * std::numbers::pi, cos = std::cos(angle), sin = std::sin(angle);
    // At angle 0 this is the identity. In each row the sine and cosine parts cancel out over the
    // three colours, leaving a sum of 1, so greys do not shift.
    concat({ kRed + cos * (1 - kRed) - sin * kRed, kGreen - cos * kGreen - sin * kGreen,
        kBlue - cos * kBlue + sin * (1 - kBlue), 0, 0, //
        kRed - cos * kRed + sin * 0.143, kGreen + cos * (1 - kGreen) + sin * 0.14,
        kBlue - cos * kBlue - sin * 0.283, 0, 0, //
        kRed - cos * kRed - sin * (1 - kRed), kGreen - cos * kGreen + sin * kGreen,
        kBlue + cos * (1 - kBlue) + sin * kBlue, 0, 0, //
        0, 0, 0, 1, 0 });
}

FilterEffect ColorMatrixFilter::effect() const
{
    FilterEffect effect { FilterEffect::Kind::ColorMatrix, m_isCached,
        static_cast<float>(std::clamp(m_resolution, 0.05, 4.0)) };
    // Every fifth number is an offset and goes from the range of 255 to that of 1: 25.5 becomes
    // 0.1. The factors have no unit and stay.
    for (int i = 0; i < 20; ++i)
        effect.matrix[i] = static_cast<float>(i % 5 == 4 ? m_values[i] / 255 : m_values[i]);
    return effect;
}

FilterEffect GlowFilter::effect() const { return glow(color, alpha, blurX, blurY, strength); }

const NumberProperty* GlowFilter::numberProperty(std::string_view name) const
{
    static constexpr Property<GlowFilter> kProperties[] {
        { "alpha", member<&GlowFilter::alpha, GlowFilter>() },
        { "blurX", member<&GlowFilter::blurX, GlowFilter>() },
        { "blurY", member<&GlowFilter::blurY, GlowFilter>() },
        { "strength", member<&GlowFilter::strength, GlowFilter>() },
    };
    return find(kProperties, name);
}

FilterEffect ShadowFilter::effect() const
{
    FilterEffect effect = glow(color, alpha, blurX, blurY, strength);
    // A distance of 4 at 45 degrees moves the shadow by about 2.83 both ways.
    const double angle = angleDegrees * std::numbers::pi / 180;
    effect.offsetX = static_cast<float>(std::cos(angle) * distance);
    effect.offsetY = static_cast<float>(std::sin(angle) * distance);
    return effect;
}

const NumberProperty* ShadowFilter::numberProperty(std::string_view name) const
{
    static constexpr Property<ShadowFilter> kProperties[] {
        { "distance", member<&ShadowFilter::distance, ShadowFilter>() },
        { "angleDegrees", member<&ShadowFilter::angleDegrees, ShadowFilter>() },
        { "alpha", member<&ShadowFilter::alpha, ShadowFilter>() },
        { "blurX", member<&ShadowFilter::blurX, ShadowFilter>() },
        { "blurY", member<&ShadowFilter::blurY, ShadowFilter>() },
        { "strength", member<&ShadowFilter::strength, ShadowFilter>() },
    };
    return find(kProperties, name);
}
