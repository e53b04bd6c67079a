/*
 * Converts between colours and blend strings and puts tints and filters on nodes. A blend string
 * is a mode, "|" and three factors for red, green and blue, as in "add|1,0.5,1". Functions that
 * alter one parse it into BlendText, change the factors and write it back. Colour matrix filters
 * are first built up by adjustments and then reach the node through filter().
 */
#include "game/utils/Tools.h"

#include "platform/app/Random.h"
#include "platform/display/Blend.h"
#include "platform/display/Filter.h"

namespace {

// Indexed by quality. getQulityBlendModel repeats entries 1 to 4 as factors, so a colour changed
// here has to be changed there too.
constexpr std::array<uint32_t, 5> kQualityColors { 0xFFFFFF, 0xA4EC28, 0x35C4FF, 0xFCACFF, 0xFFCC10 };

struct BlendText {
    String mode;
    std::array<double, 3> factors { 1, 1, 1 };

    // In "add|0.5,2" the mode is "add" and start stands on the "|". Each round steps over one
    // separator, giving 0.5 and 2; then start is npos, the loop ends and the third factor stays 1.
    explicit BlendText(const String& text)
        : mode(text.substr(0, text.find('|')))
    {
        size_t start = mode.size();
        for (double& factor : factors) {
            if (start == String::npos || start >= text.size())
                break;
            const size_t end = text.find(',', ++start);
            // Without a further comma end is npos, and the oversized length makes substr take the
            // rest of the text.
            const double number = textToNumber(std::string_view(text).substr(start, end - start));
            factor = std::isnan(number) ? 1 : number;
            start = end;
        }
    }

    // Negative factors are written as 0, and two decimals are kept, so repeated merging loses some
    // precision.
    String write() const
    {
        String text = mode;
        for (size_t i = 0; i < factors.size(); ++i)
            text += (i ? "," : "|") + fixedText(std::max(factors[i], 0.0), 2);
        return text;
    }
};

// Writes the factors as given, without the lower limit and the fixed decimals of BlendText::write.
String blendText(const String& mode, double r, double g, double b)
{
    return mode + "|" + numberToText(r) + "," + numberToText(g) + "," + numberToText(b);
}

void filter(Node& display, Ref<ColorMatrixFilter> colors, bool isCached)
{
    if (isCached)
        colors->cache();
    display.setFilter(std::move(colors));
}

}

String Tools::getBlendMode(const String& _mode, double _r, double _g, double _b)
{
    const String mode = _mode.empty() ? "normal" : _mode;
    // Three factors of 1 give the bare mode without "|", which BlendText reads back as the same
    // neutral factors.
    return _r == 1 && _g == 1 && _b == 1 ? mode : blendText(mode, _r, _g, _b);
}

void Tools::setGrayFilter(Node& display, double r, double g, double b)
{
    display.setBlend(blendText("normal", r, g, b));
}

void Tools::clearGrayFilter(Node& display) { display.setBlend("normal|1,1,1"); }

String Tools::mergeBlendMode(const String& mode1, const String& mode2, double rate)
{
    BlendText merged(mode1);
    const BlendText other(mode2);
    // The mode cannot be blended, so it switches to the second one above the middle, while the
    // factors move gradually: 1 and 0 at a rate of 0.25 give 0.75.
    if (rate > 0.5)
        merged.mode = other.mode;
    if (!isBlendMode(merged.mode))
        merged.mode = "normal";
    for (size_t i = 0; i < merged.factors.size(); ++i)
        merged.factors[i] = merged.factors[i] * (1 - rate) + other.factors[i] * rate;
    return merged.write();
}

String Tools::mixedBlendMode(const String& _mode, double _rate, double _r, double _g, double _b)
{
    BlendText mixed(_mode);
    const std::array<double, 3> added { _r, _g, _b };
    for (size_t i = 0; i < added.size(); ++i) {
        double& factor = mixed.factors[i];
        // The addition may take a factor below 0, as 0.3 with -0.5 does; write() then raises it to
        // 0.
        factor = (_rate == 1 ? factor : factor * std::pow(factor, _rate)) + added[i];
    }
    return mixed.write();
}

uint32_t Tools::blendModeToColor(const String& _mode)
{
    uint32_t color = 0;
    // A factor of 1 becomes 200, not 255, which leaves room for brighter factors: neutral gives
    // 0xC8C8C8, and 1.275 reaches the cap.
    for (const double factor : BlendText(_mode).factors)
        color = color << 8 | static_cast<uint32_t>(std::clamp(std::floor(factor * 200 + 0.5), 0.0, 255.0));
    return color;
}

String Tools::getRandomMode()
{
    constexpr std::array<const char*, 4> kModes { "add", "multiply", "screen", "erase" };
    String text = randomUnit() < 0.3 ? kModes[static_cast<size_t>(randomUnit() * kModes.size())] : "normal";
    // Each factor has its own chance of 0.3 to differ from 1, and then lies between 0.1 and 2.1.
    for (const char* separator : { "|", ",", "," })
        text += separator + (randomUnit() < 0.3 ? fixedText(0.1 + randomUnit() * 2, 1) : "1");
    return text;
}

String Tools::getQulityBlendModel(int value)
{
    // The quality colours, each channel divided by 255.
    constexpr const char* kTints[] { "0.6431372549019608,0.9254901960784314,0.1568627450980392",
        "0.207843137254902,0.7686274509803922,1", "0.9882352941176471,0.6745098039215687,1",
        "1,0.8,0.06274509803921569" };
    return String("normal|") + (value >= 1 && value <= 4 ? kTints[value - 1] : "1,1,1");
}

uint32_t Tools::getQulityColor(int value)
{
    // Outside the table the answer is 0, black, and not the neutral white of quality 0.
    return value >= 0 && value < static_cast<int>(kQualityColors.size()) ? kQualityColors[value] : 0;
}

uint32_t Tools::mixedColor(uint32_t _c1, double _a1, uint32_t _c2, double _a2)
{
    uint32_t color = 0;
    // Works from red down to blue, shifting the result up each time. Half of 0xFF0000 and half of
    // 0x0000FF give 127.5 in two channels, cut to 0x7F007F.
    for (const int shift : { 16, 8, 0 })
        color = color << 8 | fomateColor((_c1 >> shift & 0xFF) * _a1 + (_c2 >> shift & 0xFF) * _a2);
    return color;
}

// Clamping has to come before the cast, as converting a negative double to an unsigned type is
// undefined.
uint32_t Tools::fomateColor(double c) { return static_cast<uint32_t>(std::clamp(c, 0.0, 255.0)); }

void Tools::addColorMatrixFilter(Node& display, const Value& attrs)
{
    const auto colors = make<ColorMatrixFilter>();
    if (const double resolution = attrs["rsl"].toNumber(0))
        colors->setResolution(resolution);
    // The matrix goes in before the adjustments, which then build on it. A short list keeps the
    // identity's numbers for the remaining places, and surplus items are ignored.
    if (const Value matrix = attrs["mx"]; matrix.isList()) {
        ColorMatrixFilter::Values values = ColorMatrixFilter::kIdentity;
        for (int i = 0; i < std::min<int>(matrix.size(), values.size()); ++i)
            values[i] = matrix[i].toNumber(values[i]);
        colors->setValues(values);
    }
    if (const double brightness = attrs["b"].toNumber(0))
        colors->adjustBrightness(brightness);
    if (const double contrast = attrs["c"].toNumber(0))
        colors->adjustContrast(contrast);
    if (const double hue = attrs["h"].toNumber(0))
        colors->adjustHue(hue);
    if (const double saturation = attrs["s"].toNumber(0))
        colors->adjustSaturation(saturation);
    // Drops the tint factors and keeps the mode. Without "|" find gives npos, and the string stays
    // whole.
    const String blend = display.blend();
    display.setBlend(blend.substr(0, blend.find('|')));
    filter(display, colors, attrs["cache"].toBool());
}

void Tools::setGrayColorMatrixFilter(Node& display, bool isFilter, bool isCache)
{
    if (isFilter)
        setMatrixFilter(display, -0.2, -0.2, -0.8, 0, isCache);
    else
        display.setFilter(nullptr);
}

void Tools::setMatrixFilter(
    Node& display, double brightness, double contrast, double saturation, double hue, bool isCache)
{
    const auto colors = make<ColorMatrixFilter>();
    colors->adjustBrightness(brightness);
    colors->adjustContrast(contrast);
    // Saturation comes before hue here, the reverse of addColorMatrixFilter.
    colors->adjustSaturation(saturation);
    colors->adjustHue(hue);
    filter(display, colors, isCache);
}

void Tools::setFilter(Node* value, uint32_t color, double alpha, double blur)
{
    if (value)
        value->setFilter(make<GlowFilter>(color, alpha, blur, blur));
}
