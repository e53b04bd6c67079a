/*
 * Reads texts such as "add|2,1,0.5" into a blend mode and three colour factors, using one table of
 * names for both reading and checking.
 */
#include "platform/display/Blend.h"

#include <charconv>

namespace {

constexpr std::pair<std::string_view, BlendMode> kModes[] {
    { "auto", BlendMode::Auto },
    { "normal", BlendMode::Normal },
    { "add", BlendMode::Add },
    { "multiply", BlendMode::Multiply },
    { "screen", BlendMode::Screen },
    { "erase", BlendMode::Erase },
    { "none", BlendMode::None },
    { "below", BlendMode::Below },
};

// Takes the next number off the text; what is no number leaves the colour as it is.
float takeFactor(std::string_view& text)
{
    const size_t comma = std::min(text.find(','), text.size());
    std::string_view part = text.substr(0, comma);
    // Takes the comma along. Once the text is used up, further calls find an empty part and give
    // 1, so "add|2" reads as 2, 1, 1.
    text.remove_prefix(std::min(comma + 1, text.size()));
    // std::from_chars accepts no leading spaces.
    while (part.starts_with(' '))
        part.remove_prefix(1);
    float factor = 1;
    const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), factor);
    // Negative factors become 0; infinite ones count as no number.
    return error == std::errc() && std::isfinite(factor) ? std::max(factor, 0.0f) : 1;
}

}

bool isBlendMode(std::string_view mode)
{
    return std::any_of(
        std::begin(kModes), std::end(kModes), [&](const auto& known) { return known.first == mode; });
}

Blend parseBlend(std::string_view text)
{
    const size_t bar = std::min(text.find('|'), text.size());
    // Stays normal when no name in the table matches.
    Blend blend { BlendMode::Normal };
    for (const auto& [name, mode] : kModes)
        if (name == text.substr(0, bar))
            blend.mode = mode;
    if (bar == text.size())
        return blend;
    text.remove_prefix(bar + 1);
    blend.red = takeFactor(text);
    blend.green = takeFactor(text);
    blend.blue = takeFactor(text);
    return blend;
}
