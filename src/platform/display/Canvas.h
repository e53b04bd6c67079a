#pragma once

#include "platform/display/Bitmap.h"
#include "platform/display/Geometry.h"

class Texture;

// Colour and alpha of what a canvas is filled with.
struct Fill {
    uint32_t rgb = 0;
    double alpha = 1;
};

// A drawing in memory; needs no GPU. Edges are smooth.
class Canvas final : public Object {
public:
    Canvas(double width, double height); // Transparent; sides are rounded up, at least 1 x 1.

    int width() const { return m_bitmap->width(); }
    int height() const { return m_bitmap->height(); }

    void fill(Fill fill); // The whole canvas.
    void fillRect(const Rect& rect, Fill fill);
    void fillCircle(Point centre, double radius, Fill fill);
    void fillRoundedRect(const Rect& rect, double radiusX, double radiusY, Fill fill);
    void fillTiled(
        const Rect& rect, const Texture& tile); // Repeats the picture from the rectangle's top left.
    void eraseRect(const Rect& rect);
    void eraseCircle(Point centre, double radius);
    void eraseRoundedRect(const Rect& rect, double radiusX, double radiusY);

    uint32_t pixel(int x, int y) const; // 0xAARRGGBB, not premultiplied; 0 outside.

    Ref<Texture> texture() const; // Later drawing does not reach it.
    const Ref<Bitmap>& bitmap() const { return m_bitmap; }

private:
    Ref<Bitmap> m_bitmap;
};
