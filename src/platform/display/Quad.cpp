/*
 * Draws one rectangle from its own size and colour; alpha is handed to the node, so rect() gets a
 * tint of alpha 1 here.
 */
#include "platform/display/Quad.h"

#include "platform/display/Painter.h"

Quad::Quad(double width, double height, uint32_t rgb, double alpha)
    : m_width(std::max(width, 1.0))
    , m_height(std::max(height, 1.0))
    , m_color(rgb)
{
    setAlpha(alpha);
}

void Quad::setWidth(double width) { Node::setWidth(std::max(width, 1.0)); }

void Quad::setHeight(double height) { Node::setHeight(std::max(height, 1.0)); }

void Quad::draw(Painter& painter) { painter.rect(measure(), Tint::rgb(m_color)); }
