#pragma once

#include "platform/display/Node.h"

// A plain rectangle, never under 1 x 1. At alpha 0 it is not seen but still takes touches.
class Quad final : public Node {
public:
    Quad(double width, double height, uint32_t rgb = 0xFFFFFF, double alpha = 1);

    uint32_t color() const { return m_color; }
    void setColor(uint32_t rgb) { m_color = rgb; }

    void setWidth(double width) override;
    void setHeight(double height) override;

    Rect measure() const override { return { 0, 0, m_width, m_height }; }
    void draw(Painter& painter) override;
    std::string_view typeName() const override { return "quad"; }

private:
    double m_width, m_height;
    uint32_t m_color;
};
