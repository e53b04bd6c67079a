/*
 * Draws the layer's boxes and fits its texts. A shape takes its look from a small white mask of
 * round corners that like shapes share; draw() cuts it into up to nine pieces, stretches the
 * middle ones to the box and tints them from top to bottom. The mask is picked or made at draw
 * time by corners(), so the setters only store values. A text measures itself by its lines as its
 * fit asks, and takes over that box just before it is drawn.
 */
#include "platform/native/NativeNodes.h"

#include "platform/display/Painter.h"

Node* NativeSprite::hit(Point local)
{
    // A child's hit still counts, but is reported as the sprite's own; a miss stays a miss.
    Node* const target = Container::hit(local);
    return target && !m_childrenTakeInput ? this : target;
}

// Shape

// The corners of a shape as white masks with smooth edges: left the fill, right the outline. A single pixel
// between them stretches to the shape's size, so shapes of all sizes and colours share one.
struct NativeShape::Corners final : Object {
    Corners(const Radii& radii, double thickness, double width, double height);

    // Where a side is cut: from 0 to `first`, the middle, and the last part.
    struct Side {
        double first, last, length;
        bool stretches;
    };
    Side across, down;
    int ringOffset;
    Ref<Texture> texture;
};

namespace {

// One pixel of ramp across the edge: 1 from half a pixel inside, 0.5 on it, 0 from half a pixel
// outside.
double coverage(double distance) { return std::clamp(0.5 - distance, 0.0, 1.0); }

// From the edge of a rectangle with round corners, drawn in by `inset`; negative inside.
double edgeDistance(Point point, double width, double height, double inset, const NativeShape::Radii& radii)
{
    const double left = point.x - inset, right = width - inset - point.x;
    const double top = point.y - inset, bottom = height - inset - point.y;
    const double across[] { left, right, left, right }, down[] { top, top, bottom, bottom };
    for (size_t corner = 0; corner < 4; ++corner) {
        // Drawn in, a corner keeps its centre, so its radius shrinks by the same length and the
        // outline keeps its thickness round it.
        const double radius = std::max(radii[corner] - inset, 0.0);
        // In a corner's square the arc decides: with radius 10, the point (2, 2) gives hypot(8, 8)
        // - 10, about 1.3, which is outside.
        if (across[corner] < radius && down[corner] < radius)
            return std::hypot(radius - across[corner], radius - down[corner]) - radius;
    }
    return -std::min({ left, right, top, bottom });
}

// The part of the length that the two corners leave stretches; without one the mask is as long as the shape.
template <class Side> Side cutSide(double first, double last, double length)
{
    const double wholeFirst = std::ceil(first), wholeLast = std::ceil(last);
    // Corners of 7.2 and 8 need 8 + 8 + 1 = 17 pixels. From that length on the mask stays 17 long;
    // a shorter side gets a mask of its own length.
    if (wholeFirst + wholeLast + 1 <= length)
        return { wholeFirst, wholeLast, wholeFirst + wholeLast + 1, true };
    return { 0, 0, length, false };
}

NativeShape::Radii fitted(NativeShape::Radii radii, double width, double height)
{
    double factor = 1;
    const auto fit = [&](int one, int other, double room) {
        const double sum = radii[one] + radii[other];
        // One factor for all corners keeps their proportions: four radii of 30 in a box 40 wide
        // and 100 high become 20.
        if (sum > room)
            factor = std::min(factor, room / sum);
    };
    fit(0, 1, width);
    fit(2, 3, width);
    fit(0, 2, height);
    fit(1, 3, height);
    for (double& radius : radii)
        radius *= factor;
    return radii;
}

}

// The thickness counts like a radius, since the outline along a side must not fall into the pixel
// that is stretched.
NativeShape::Corners::Corners(const Radii& radii, double thickness, double width, double height)
    : across(cutSide<Side>(
        std::max({ radii[0], radii[2], thickness }), std::max({ radii[1], radii[3], thickness }), width))
    , down(cutSide<Side>(
          std::max({ radii[0], radii[1], thickness }), std::max({ radii[2], radii[3], thickness }), height))
    , ringOffset(static_cast<int>(std::ceil(across.length)) + 1)
{
    const int rows = std::max(1, static_cast<int>(std::ceil(down.length)));
    const auto bitmap = make<Bitmap>(ringOffset * 2, rows);
    for (int y = 0; y < rows; ++y) {
        // The last column of each half is left out, so that smoothing at the edge of one takes in
        // nothing of the other.
        for (int x = 0; x + 1 < ringOffset; ++x) {
            const Point middle { x + 0.5, y + 0.5 };
            const auto inside = [&](double inset) {
                return coverage(edgeDistance(middle, across.length, down.length, inset, radii));
            };
            // The fill reaches below the outline, but not to its outer edge, where it would shine through.
            std::memset(
                bitmap->row(y) + x * 4, static_cast<int>(std::lround(inside(thickness / 2) * 255)), 4);
            // The outer shape less the inner one. At thickness 2 on a straight side, a pixel with
            // its middle 0.5 in gives 1 - 0, and one 2.5 in gives 1 - 1.
            if (thickness > 0)
                std::memset(bitmap->row(y) + (x + ringOffset) * 4,
                    static_cast<int>(std::lround((inside(0) - inside(thickness)) * 255)), 4);
        }
    }
    texture = Texture::fromBitmap(bitmap);
}

NativeShape::NativeShape(double width, double height, double radius, uint32_t fill, double fillAlpha)
    : m_width(std::max(width, 0.0))
    , m_height(std::max(height, 0.0))
    , m_radii { radius, radius, radius, radius }
    , m_fillTop(fill)
    , m_fillBottom(fill)
    , m_fillAlpha(fillAlpha)
{
}

NativeShape::~NativeShape() = default;

void NativeShape::setRadii(const Radii& radii) { m_radii = radii; }

void NativeShape::setOutline(double thickness, uint32_t rgb, double alpha)
{
    m_thickness = std::max(thickness, 0.0);
    // Both ends get the one colour, so setOutlineShade() has to come after this call.
    m_outlineTop = m_outlineBottom = rgb;
    m_outlineAlpha = alpha;
}

void NativeShape::setOutlineShade(uint32_t top, uint32_t bottom)
{
    m_outlineTop = top;
    m_outlineBottom = bottom;
}

void NativeShape::setBox(double width, double height)
{
    m_width = width;
    m_height = height;
}

const NativeShape::Corners& NativeShape::corners()
{
    const Radii radii = fitted(m_radii, m_width, m_height);
    const double thickness = std::min({ m_thickness, m_width / 2, m_height / 2 });
    // Large shapes differ by their corners alone.
    const double largest
        = 2 * (std::ceil(std::max({ radii[0], radii[1], radii[2], radii[3], thickness })) + 1);
    // Sides from `largest` up share a key: with radius 10 it is 22, so widths of 100 and 300 use
    // one mask. A shorter side goes into the key as it is, since the mask may be just as long.
    const std::array<double, 7> key { radii[0], radii[1], radii[2], radii[3], thickness,
        std::min(m_width, largest), std::min(m_height, largest) };
    if (!m_corners || m_cornersKey != key) {
        static auto& known = *new std::map<std::array<double, 7>, Weak<Corners>>;
        // Masks whose last shape is gone leave the map here; the shapes alone keep a mask alive.
        std::erase_if(known, [](const auto& entry) { return !entry.second; });
        Weak<Corners>& shared = known[key];
        m_corners = shared ? shared.lock() : make<Corners>(radii, thickness, m_width, m_height);
        shared = m_corners;
        m_cornersKey = key;
    }
    return *m_corners;
}

void NativeShape::draw(Painter& painter)
{
    if (m_width <= 0 || m_height <= 0)
        return;
    const Corners& masks = corners();
    const TexturePage& page = masks.texture->page();

    // Target and source of up to three parts of a side.
    struct Part {
        double from, to, sourceFrom, sourceTo;
    };
    const auto cut = [](const Corners::Side& side, double length) -> std::array<Part, 3> {
        if (!side.stretches)
            return { { {}, { 0, length, 0, side.length }, {} } };
        const double middle = side.first + 0.5; // Stretched from a pixel's middle, nothing beside it shows.
        // With corners of 10, a mask of 21 and a length of 100, the target is cut at 10 and 90,
        // the source at 10 and 11.
        return { { { 0, side.first, 0, side.first }, { side.first, length - side.last, middle, middle },
            { length - side.last, length, side.length - side.last, side.length } } };
    };
    const auto columns = cut(masks.across, m_width), rows = cut(masks.down, m_height);

    const auto paint = [&](double sourceX, uint32_t top, uint32_t bottom, double alpha) {
        const Tint first = Tint::rgb(top, alpha), last = Tint::rgb(bottom, alpha);
        // Measured over the whole height, so the shade runs on without a step from one row of
        // pieces to the next.
        const auto shade = [&](double y) -> Tint {
            const auto part = static_cast<float>(y / m_height);
            return { std::lerp(first.red, last.red, part), std::lerp(first.green, last.green, part),
                std::lerp(first.blue, last.blue, part), first.alpha };
        };
        std::vector<MeshVertex> vertices;
        for (const Part& row : rows) {
            for (const Part& column : columns) {
                if (row.to <= row.from || column.to <= column.from)
                    continue;
                for (const auto& [y, v] :
                    { std::pair(row.from, row.sourceFrom), std::pair(row.to, row.sourceTo) })
                    for (const auto& [x, u] :
                        { std::pair(column.from, column.sourceFrom), std::pair(column.to, column.sourceTo) })
                        vertices.push_back({ static_cast<float>(x), static_cast<float>(y),
                            static_cast<float>((u + sourceX) / page.width()),
                            static_cast<float>(v / page.height()), shade(y) });
            }
        }
        painter.quads(*masks.texture, vertices);
    };
    // Fill first, so that the outline covers its edge.
    if (m_fillAlpha > 0)
        paint(0, m_fillTop, m_fillBottom, m_fillAlpha);
    if (m_thickness > 0 && m_outlineAlpha > 0)
        paint(masks.ringOffset, m_outlineTop, m_outlineBottom, m_outlineAlpha);
}

// Text

NativeText::NativeText(double width, double height, std::string_view text, std::string_view font, double size,
    uint32_t color, TextFit fit)
    : TextField(width, height, text, font, size, color)
{
    setTouchable(true);
    setFit(fit);
}

void NativeText::setFit(TextFit fit)
{
    m_fit = fit;
    // Another fit set later does not turn wrapping on again.
    if (fit == TextFit::Text)
        setWraps(false);
}

Rect NativeText::measure() const
{
    Rect box = TextField::measure();
    if (m_fit != TextFit::Fixed)
        box.height = textBounds().height;
    if (m_fit == TextFit::Text)
        box.width = textBounds().width;
    return box;
}

void NativeText::draw(Painter& painter)
{
    // measure() only reports the fitted size. The box has to follow before drawing, or right and
    // centred lines would stand where the old box had them.
    if (const Rect box = measure(); box != TextField::measure())
        setBox(box.width, box.height); // Lines are aligned in it.
    TextField::draw(painter);
}
