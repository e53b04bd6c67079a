/*
 * Draws shapes into a bitmap in memory, without the GPU. Rectangles, circles and rounded
 * rectangles all go through cover(), which finds the pixels a shape touches and how much of each
 * it covers; the caller then blends a colour, erases, or copies from a tile by that share. Pixels
 * stay premultiplied throughout, and only pixel() turns them back into straight colours.
 */
#include "platform/display/Canvas.h"

#include "platform/display/ImageFile.h"
#include "platform/display/Renderer.h"
#include "platform/display/Texture.h"

namespace {

constexpr int kSteps = 8; // Lines that are measured in each row of pixels.

int side(double length)
{
    // Rounded up, so 10.2 gives 11 pixels; an empty length still gives 1.
    return static_cast<int>(std::ceil(std::clamp(length, 1.0, double { kMaxImageSide })));
}

// Calls visit(x, y, share) for every pixel that the shape touches, share telling how much of it is covered.
template <class Visit>
void cover(const Bitmap& bitmap, const Rect& rect, double radiusX, double radiusY, Visit visit)
{
    if (rect.isEmpty())
        return;
    // Radii beyond half the side would make opposite corners overlap.
    radiusX = std::clamp(radiusX, 0.0, rect.width / 2);
    radiusY = std::clamp(radiusY, 0.0, rect.height / 2);
    const double width = bitmap.width(), height = bitmap.height();
    const int top = static_cast<int>(std::clamp(rect.y, 0.0, height));
    const int bottom = static_cast<int>(std::ceil(std::clamp(rect.bottom(), 0.0, height)));
    const int first = static_cast<int>(std::clamp(rect.x, 0.0, width));
    const int last = static_cast<int>(std::ceil(std::clamp(rect.right(), 0.0, width)));
    for (int y = top; y < bottom; ++y) {
        // Each line stands for an equal part of what the shape covers of this row.
        const double rowTop = std::max<double>(y, rect.y), rowBottom = std::min<double>(y + 1, rect.bottom());
        // A shape from y = 2.25 covers 0.75 of row 2, so each of its 8 lines weighs 0.75 / 8
        // there.
        const double weight = (rowBottom - rowTop) / kSteps;
        struct {
            double left, right;
        } lines[kSteps];
        int innerFirst = first, innerLast = last; // All lines cross the pixels between.
        for (int step = 0; step < kSteps; ++step) {
            const double line = rowTop + (step + 0.5) * weight;
            // How far the line lies inside the rounded zone at the top or bottom; 0 between them.
            const double intoCorner
                = std::max({ rect.y + radiusY - line, line - rect.bottom() + radiusY, 0.0 });
            const double share = radiusY > 0 ? intoCorner / radiusY : 0;
            const double inset = radiusX * (1 - std::sqrt(std::max(0.0, 1 - share * share)));
            lines[step] = { std::clamp<double>(rect.x + inset, first, last),
                std::clamp<double>(rect.right() - inset, first, last) };
            innerFirst = std::max(innerFirst, static_cast<int>(std::ceil(lines[step].left)));
            innerLast = std::min(innerLast, static_cast<int>(lines[step].right));
        }
        // A narrow shape may have no pixel that all lines cross. The inner range is then empty,
        // and the two edge ranges still meet without visiting a pixel twice.
        innerLast = std::max(innerFirst, innerLast);
        const auto visitEdge = [&](int from, int to) {
            for (int x = from; x < to; ++x) {
                // Sums the length of each line within this pixel, times the line's weight.
                double share = 0;
                for (const auto& [left, right] : lines)
                    share
                        += weight * std::max(0.0, std::min<double>(right, x + 1) - std::max<double>(left, x));
                if (share > 0)
                    visit(x, y, std::min(static_cast<float>(share), 1.0f));
            }
        };
        visitEdge(first, innerFirst);
        const auto innerShare = static_cast<float>(rowBottom - rowTop);
        for (int x = innerFirst; x < innerLast; ++x)
            visit(x, y, innerShare);
        visitEdge(innerLast, last);
    }
}

using Pixel = std::array<float, 4>; // Premultiplied, 0 to 255.

void blend(uint8_t* pixel, const Pixel& source, float share)
{
    // What remains visible of the old pixel. Opaque white over half of an opaque black pixel gives
    // 255 * 0.5 + 0 + 0.5 = 128, and its alpha stays 255.
    const float rest = 1 - source[3] / 255 * share;
    for (int i = 0; i < 4; ++i)
        pixel[i] = static_cast<uint8_t>(std::min(source[i] * share + pixel[i] * rest + 0.5f, 255.0f));
}

void fillShape(Bitmap& bitmap, const Rect& rect, double radiusX, double radiusY, Fill fill)
{
    const auto alpha = static_cast<float>(std::clamp(fill.alpha, 0.0, 1.0));
    // Premultiplied here: 0xFF8000 with alpha 0.5 becomes 127.5, 64, 0, 127.5.
    const Pixel source { ((fill.rgb >> 16) & 255) * alpha, ((fill.rgb >> 8) & 255) * alpha,
        (fill.rgb & 255) * alpha, 255 * alpha };
    uint8_t solid[4] {};
    // The bytes that an opaque fill leaves in a fully covered pixel, worked out once and copied
    // below instead of blended each time.
    blend(solid, source, 1);
    cover(bitmap, rect, radiusX, radiusY, [&](int x, int y, float share) {
        uint8_t* const pixel = bitmap.row(y) + x * 4;
        if (share == 1 && alpha == 1)
            std::memcpy(pixel, solid, sizeof solid);
        else
            blend(pixel, source, share);
    });
}

void eraseShape(Bitmap& bitmap, const Rect& rect, double radiusX, double radiusY)
{
    cover(bitmap, rect, radiusX, radiusY, [&](int x, int y, float share) {
        uint8_t* const pixel = bitmap.row(y) + x * 4;
        // Alpha shrinks together with the colours, which keeps the pixel premultiplied.
        for (int i = 0; i < 4; ++i)
            pixel[i] = static_cast<uint8_t>(pixel[i] * (1 - share) + 0.5f);
    });
}

Rect around(Point centre, double radius)
{
    return { centre.x - radius, centre.y - radius, 2 * radius, 2 * radius };
}

}

// A new canvas is transparent, since the bitmap's bytes start at 0.
Canvas::Canvas(double width, double height)
    : m_bitmap(make<Bitmap>(side(width), side(height)))
{
}

void Canvas::fill(Fill fill) { fillRect({ 0, 0, double(width()), double(height()) }, fill); }

void Canvas::fillRect(const Rect& rect, Fill fill) { fillShape(*m_bitmap, rect, 0, 0, fill); }

void Canvas::fillCircle(Point centre, double radius, Fill fill)
{
    // A square whose corner radii are half its side is a circle.
    fillShape(*m_bitmap, around(centre, radius), radius, radius, fill);
}

void Canvas::fillRoundedRect(const Rect& rect, double radiusX, double radiusY, Fill fill)
{
    fillShape(*m_bitmap, rect, radiusX, radiusY, fill);
}

void Canvas::fillTiled(const Rect& rect, const Texture& tile)
{
    Ref<Bitmap> source = tile.page().bitmap;
    // A page that lives only on the GPU has to be read back, which needs a current renderer.
    // Without one nothing is drawn.
    if (!source && tile.page().gpuName)
        if (Renderer* const renderer = Renderer::current())
            source = renderer->readPage(tile.page());
    const int tileWidth = static_cast<int>(tile.width()), tileHeight = static_cast<int>(tile.height());
    if (!source || tileWidth < 1 || tileHeight < 1)
        return;
    const Point offset = tile.storedOffset();
    cover(*m_bitmap, rect, 0, 0, [&](int x, int y, float share) {
        // The pattern starts at the rectangle's corner: with rect.x = 10, a tile 32 wide and an
        // offset of 3, x = 50 gives 40 mod 32 - 3 = 5. A partly covered first pixel lies left of
        // rect.x and would come out negative, hence the 0.
        const double left = std::fmod(std::max(0.0, std::floor(x - rect.x)), tileWidth) - offset.x;
        const double top = std::fmod(std::max(0.0, std::floor(y - rect.y)), tileHeight) - offset.y;
        if (left < 0 || top < 0 || left >= tile.storedWidth() || top >= tile.storedHeight())
            return; // Trimmed away.
        // From the tile's units to the page's pixels; the bounds keep rounding from reading
        // outside the page.
        const int column
            = std::clamp(static_cast<int>(tile.region().x + left * tile.density()), 0, source->width() - 1);
        const int row
            = std::clamp(static_cast<int>(tile.region().y + top * tile.density()), 0, source->height() - 1);
        const uint8_t* const pixel = source->row(row) + column * 4;
        blend(m_bitmap->row(y) + x * 4,
            { float(pixel[0]), float(pixel[1]), float(pixel[2]), float(pixel[3]) }, share);
    });
}

void Canvas::eraseRect(const Rect& rect) { eraseShape(*m_bitmap, rect, 0, 0); }

void Canvas::eraseCircle(Point centre, double radius)
{
    eraseShape(*m_bitmap, around(centre, radius), radius, radius);
}

void Canvas::eraseRoundedRect(const Rect& rect, double radiusX, double radiusY)
{
    eraseShape(*m_bitmap, rect, radiusX, radiusY);
}

// Answers alpha, red, green and blue from the highest byte down, and 0 outside the canvas.
uint32_t Canvas::pixel(int x, int y) const
{
    if (x < 0 || y < 0 || x >= width() || y >= height())
        return 0;
    const uint8_t* const pixel = m_bitmap->row(y) + x * 4;
    const uint32_t alpha = pixel[3];
    // Undoes the premultiplying, rounded to the nearest: 64 with alpha 128 gives (16320 + 64) /
    // 128 = 128.
    const auto straight
        = [&](uint32_t color) { return alpha ? std::min(255u, (color * 255 + alpha / 2) / alpha) : 0; };
    return alpha << 24 | straight(pixel[0]) << 16 | straight(pixel[1]) << 8 | straight(pixel[2]);
}

Ref<Texture> Canvas::texture() const
{
    // The pixels are copied, so later drawing on the canvas does not change this texture.
    return Texture::fromBitmap(make<Bitmap>(width(), height(), std::vector<uint8_t>(m_bitmap->pixels())));
}
