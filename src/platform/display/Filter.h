#pragma once

#include "platform/value/Object.h"

#include <array>

// What a filter asks of the renderer, in design units.
struct FilterEffect {
    enum class Kind : uint8_t { ColorMatrix, Glow } kind = Kind::ColorMatrix;
    bool isCached = false; // What the filter works on is kept while it stays the same.
    float resolution = 1; // Of the picture that the filter works on, 1 being the screen's.
    std::array<float, 20> matrix {}; // Four rows of five; offsets from 0 to 1.
    float red = 0, green = 0, blue = 0, alpha = 1;
    float blurX = 0, blurY = 0, strength = 1;
    float offsetX = 0, offsetY = 0;
    bool operator==(const FilterEffect&) const = default;
};

// One on a node, containers too. Changes show at the next drawing.
class Filter : public Object {
public:
    virtual FilterEffect effect() const = 0;
};

// Four rows of five numbers for red, green, blue and alpha, offsets from 0 to 255. Adjustments go from -1 to
// 1, 0 is neutral, and apply in the order of the calls.
class ColorMatrixFilter final : public Filter {
public:
    using Values = std::array<double, 20>;
    static constexpr Values kIdentity { 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0 };

    explicit ColorMatrixFilter(const Values& values = kIdentity)
        : m_values(values)
    {
    }

    const Values& values() const { return m_values; }
    void setValues(const Values& values) { m_values = values; }
    void reset() { m_values = kIdentity; }
    void concat(const Values& next); // The present one first, then this.

    void adjustBrightness(double amount);
    void adjustContrast(double amount);
    void adjustSaturation(double amount); // -1 is grey.
    void adjustHue(double amount); // 1 is half a turn.

    void setResolution(double resolution) { m_resolution = resolution; }

    // Keeps the picture that the filter works on. What changes below the node still shows.
    void cache() { m_isCached = true; }

    FilterEffect effect() const override;

private:
    Values m_values;
    double m_resolution = 1;
    bool m_isCached = false;
};

// A soft edge in one colour behind the picture; blur 6 x 6 with strength 5 reads as an outline.
class GlowFilter final : public Filter {
public:
    explicit GlowFilter(
        uint32_t rgb = 0xFFFF00, double alpha = 1, double blurX = 6, double blurY = 6, double strength = 2)
        : color(rgb)
        , alpha(alpha)
        , blurX(blurX)
        , blurY(blurY)
        , strength(strength)
    {
    }

    uint32_t color;
    double alpha; // Above 1, up to 10, it hardens the edge.
    double blurX, blurY;
    double strength;

    FilterEffect effect() const override;
    const NumberProperty* numberProperty(std::string_view name) const override;
};

class ShadowFilter final : public Filter {
public:
    explicit ShadowFilter(uint32_t rgb = 0, double distance = 4, double angleDegrees = 45, double alpha = 1,
        double blurX = 4, double blurY = 4, double strength = 1)
        : color(rgb)
        , distance(distance)
        , angleDegrees(angleDegrees)
        , alpha(alpha)
        , blurX(blurX)
        , blurY(blurY)
        , strength(strength)
    {
    }

    uint32_t color;
    double distance;
    double angleDegrees; // Clockwise from the right.
    double alpha;
    double blurX, blurY;
    double strength;

    FilterEffect effect() const override;
    const NumberProperty* numberProperty(std::string_view name) const override;
};
