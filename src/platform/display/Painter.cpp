/*
 * Walks the display tree and turns it into quads and layers in a DrawList. drawNode() combines a
 * node's matrix, alpha and blend with the current state, the node's draw() calls back into
 * image(), quads() or rect(), and the state is put back before the next sibling. Corners are
 * transformed here, so the list gets finished positions and packed colours. Filters and masks draw
 * their content into a layer first, and the blend factors and clip from outside apply when that
 * layer ends.
 */
#include "platform/display/Painter.h"

#include "platform/display/Container.h"
#include "platform/display/DrawList.h"

namespace {

// Codes of the GPU's factors, as particle descriptions have them.
enum Factor : uint8_t {
    Zero = 0,
    One = 1,
    SourceAlpha = 3,
    DestinationColor = 4,
    OneMinusSourceColor = 12,
    OneMinusSourceAlpha = 13,
    OneMinusDestinationAlpha = 15
};

// Both codes must fit in four bits. One with OneMinusSourceAlpha gives 1 << 4 | 13 = 29.
constexpr uint8_t pair(unsigned source, unsigned destination)
{
    return static_cast<uint8_t>(source << 4 | destination);
}

constexpr uint8_t kNormalFactors = pair(One, OneMinusSourceAlpha);
constexpr uint8_t kMaskFactors = pair(Zero, SourceAlpha); // Keeps what is there where the mask has pixels.

// packTint() has already multiplied the colours by alpha, so Normal and Add take the source with
// One and not with SourceAlpha.
uint8_t factorsOf(BlendMode mode)
{
    switch (mode) {
    case BlendMode::Auto:
    case BlendMode::Normal:
        return kNormalFactors;
    case BlendMode::Add:
        return pair(One, One);
    case BlendMode::Multiply:
        return pair(DestinationColor, OneMinusSourceAlpha);
    case BlendMode::Screen:
        return pair(One, OneMinusSourceColor);
    case BlendMode::Erase:
        return pair(Zero, OneMinusSourceAlpha);
    case BlendMode::None:
        return pair(One, Zero);
    case BlendMode::Below:
        return pair(OneMinusDestinationAlpha, One);
    }
    return kNormalFactors;
}

using Float4 [[gnu::vector_size(16)]] = float;
using Int4 [[gnu::vector_size(16)]] = int32_t;

// Four half floats; what is negative counts as 0. Factors go to 300 and beyond, which bytes can't hold.
inline uint64_t toHalves(Float4 values)
{
    Int4 bits;
    std::memcpy(&bits, &values, sizeof bits);
    bits &= ~(bits >> 31); // What fades may end a rounding error below 0.
    // For 1.0 the bits are 0x3F800000; less 0x38000000 that is 0x07800000, and after rounding and
    // shifting 0x3C00, which is 1.0 as a half float.
    bits = (bits - 0x38000000 + 0x1000) >> 13; // Moves the exponent, rounds the fraction.
    bits &= ~(bits >> 31); // Too small to matter is 0.
    // 0x7BFF is 65504, the greatest finite half; anything above would turn into infinity or NaN.
    const Int4 greatest { 0x7BFF, 0x7BFF, 0x7BFF, 0x7BFF };
    bits = bits > greatest ? greatest : bits;
    return static_cast<uint64_t>(bits[0]) | static_cast<uint64_t>(bits[1]) << 16
        | static_cast<uint64_t>(bits[2]) << 32 | static_cast<uint64_t>(bits[3]) << 48;
}

// Multiplies alpha into the colours: red 1 with a blend factor of 2 and an alpha of 0.5 is packed
// as 1.0, not cut off at any step.
inline uint64_t packTint(const Tint& tint, const Painter::State& state)
{
    const float alpha = tint.alpha * state.alpha;
    return toHalves(Float4 { tint.red * state.blend.red * alpha, tint.green * state.blend.green * alpha,
        tint.blue * state.blend.blue * alpha, alpha });
}

// The corners of a rectangle given in a matrix' own units.
struct Corners {
    float x, y; // Top left.
    float acrossX, acrossY, downX, downY;

    // Calculates in double and narrows at the end. The edges are kept as vectors without the
    // translation, so each other corner is the first one plus one or both of them.
    Corners(const Matrix& matrix, double left, double top, double width, double height)
        : x(static_cast<float>(matrix.a * left + matrix.c * top + matrix.tx))
        , y(static_cast<float>(matrix.b * left + matrix.d * top + matrix.ty))
        , acrossX(static_cast<float>(matrix.a * width))
        , acrossY(static_cast<float>(matrix.b * width))
        , downX(static_cast<float>(matrix.c * height))
        , downY(static_cast<float>(matrix.d * height))
    {
    }

    // The order is top left, top right, bottom left, bottom right, for positions and colours
    // alike.
    void write(DrawVertex* out, const Texture::Span& span, const uint64_t (&colors)[4], uint32_t unit) const
    {
        out[0] = { x, y, span.left, span.top, colors[0], unit };
        out[1] = { x + acrossX, y + acrossY, span.right, span.top, colors[1], unit };
        out[2] = { x + downX, y + downY, span.left, span.bottom, colors[2], unit };
        out[3] = { x + acrossX + downX, y + acrossY + downY, span.right, span.bottom, colors[3], unit };
    }
};

// One white pixel, made at the first call and shared by all rectangles, so that they can take the
// same path as images.
TexturePage& whitePage()
{
    static TexturePage& page = *make<TexturePage>(make<Bitmap>(1, 1, std::vector<uint8_t>(4, 255))).detach();
    page.keepsBitmap = true;
    return page;
}

// The first pixel whose middle lies at or behind the edge, as the GPU fills shapes.
int edgePixel(double edge)
{
    const double far = PixelRect::kFar;
    return static_cast<int>(std::ceil(std::max(-far, std::min(far, edge)) - 0.5));
}

}

Painter::Painter(DrawList& list, const Matrix& matrix)
    : m_list(list)
{
    m_state.matrix = matrix;
    m_state.blendFactors = kNormalFactors;
}

Painter::~Painter() = default;

// Needs a state saved before, as back() must not be called on an empty list.
void Painter::restore()
{
    m_state = m_saved.back();
    m_saved.pop_back();
}

void Painter::applyBlend(std::string_view text, const Blend& blend)
{
    // A child with the same text as the state around it adds nothing. Otherwise a factor of 2 on
    // both would multiply to 4.
    if (text == "auto" || text == m_state.blendText)
        return;
    m_state.blendText = text;
    // Auto leaves the mode from outside in force, while the factors below are still multiplied in.
    if (blend.mode != BlendMode::Auto) {
        m_state.blend.mode = blend.mode;
        m_state.blendFactors = factorsOf(blend.mode);
    }
    applyFactors(blend.red, blend.green, blend.blue);
}

void Painter::applyFactors(float red, float green, float blue)
{
    m_state.blend.red *= red;
    m_state.blend.green *= green;
    m_state.blend.blue *= blue;
}

// Codes from 6 to 11 and above 15 become One, so both always fit into pair().
void Painter::setBlendFactors(unsigned source, unsigned destination)
{
    const auto known
        = [](unsigned code) { return code <= 5 || (code >= 12 && code <= 15) ? code : unsigned { One }; };
    m_state.blendFactors = pair(known(source), known(destination));
}

// Cuts along pixel rows and columns, so a turned rectangle clips by its bounds. The result only
// ever shrinks the clip in force, and a new entry is added only if it differs. False means that
// nothing is left to draw into.
bool Painter::clip(const Rect& rect)
{
    const Rect area = m_state.matrix.applyToBounds(rect);
    const PixelRect pixels { edgePixel(area.x), edgePixel(area.y), edgePixel(area.right()),
        edgePixel(area.bottom()) };
    const PixelRect cut = pixels.intersection(m_list.clip(m_state.clip));
    if (cut != m_list.clip(m_state.clip))
        m_state.clip = m_list.addClip(cut);
    return !cut.isEmpty();
}

void Painter::drawNode(Node& node)
{
    // A node that serves as a mask is passed over here; drawMasked() calls drawNodeAt() directly
    // to draw it.
    if (node.m_visible && node.m_alpha > 0 && !node.m_maskedCount)
        drawNodeAt(node, node.matrix());
}

void Painter::drawNodeAt(Node& node, const Matrix& place)
{
    const State outer = m_state;
    m_state.matrix = place.then(outer.matrix);
    m_state.alpha *= static_cast<float>(node.m_alpha);
    constexpr size_t kAutoLength = 4; // Of neutral strings only "auto" itself is that short.
    if (node.m_blendText.size() != kAutoLength || node.m_blend != Blend {})
        applyBlend(node.m_blendText, node.m_blend);
    // The filter gets the matrix from outside, so its lengths grow with the scale of the parents
    // but not with the node's own.
    if (node.m_filter)
        drawFiltered(node, outer.matrix);
    else
        node.drawInside(*this);
    m_state = outer;
}

// The content is drawn by itself, without the mode and the alpha that then apply to the filtered whole. Its
// tints stay with it below a glow, so that a product of factors is cut off only once; a colour matrix reads
// the colours without them.
void Painter::drawFiltered(Node& node, const Matrix& outer)
{
    const State whole = m_state;
    DrawList::Layer layer { DrawList::Layer::Use::Filter, node.m_filter->effect() };
    // The lengths of the two axes are the scales: with a doubled parent a blur of 4 becomes 8.
    const double scaleX = std::hypot(outer.a, outer.b), scaleY = std::hypot(outer.c, outer.d);
    layer.effect.blurX *= static_cast<float>(scaleX);
    layer.effect.offsetX *= static_cast<float>(scaleX);
    layer.effect.blurY *= static_cast<float>(scaleY);
    layer.effect.offsetY *= static_cast<float>(scaleY);
    layer.alpha = whole.alpha;
    layer.red = whole.blend.red;
    layer.green = whole.blend.green;
    layer.blue = whole.blend.blue;

    // The alpha now sits in the layer and must not count twice. Applied to the whole, it also
    // keeps overlapping children from showing through each other.
    m_state.alpha = 1;
    m_state.blend.mode = BlendMode::Normal;
    if (layer.effect.kind == FilterEffect::Kind::ColorMatrix)
        m_state.blend = { BlendMode::Normal };
    m_state.blendFactors = kNormalFactors;
    // The clip from outside cuts the finished whole in endLayer(), so a blur can still draw on
    // content beyond the edge.
    m_state.clip = 0;
    const uint32_t index = m_list.beginLayer(layer);
    node.drawInside(*this);
    m_list.endLayer(index, whole.blendFactors, whole.clip);
}

// Draws the container into one layer and the mask into a second one inside it. Ending the mask
// layer cuts the content, and ending the first puts the result into the picture. The caller must
// put the state back, as it is left changed.
void Painter::drawMasked(Container& container, Node& mask)
{
    for (const Node* node = &container; node; node = node->parent())
        if (node == &mask)
            return container.draw(*this); // It can't be cut by what it is part of.
    const State whole = m_state;
    m_state.blend.mode = BlendMode::Normal;
    m_state.blendFactors = kNormalFactors;
    m_state.clip = 0;
    const uint32_t index = m_list.beginLayer({});
    container.draw(*this);

    // Starts afresh, because alpha and tints of the container are already in its content and would
    // count again through the mask.
    m_state = { .matrix = whole.matrix, .blendFactors = kNormalFactors };
    const uint32_t maskIndex = m_list.beginLayer({ DrawList::Layer::Use::Mask });
    // A mask that stands in a tree is placed by its way to the container; one without a parent is
    // placed by its own matrix, as if it were a child.
    drawNodeAt(mask, mask.parent() ? mask.matrixTo(&container) : mask.matrix());
    // Content is multiplied by the mask's alpha: 0.8 under a mask of 0.5 becomes 0.4, and where
    // the mask is empty it becomes 0.
    m_list.endLayer(maskIndex, kMaskFactors, 0);

    m_list.endLayer(index, whole.blendFactors, whole.clip);
}

void Container::drawInside(Painter& painter)
{
    // The clip comes first so that it also holds for the masked whole, and an empty one saves
    // drawing the children.
    if (m_clip && !painter.clip(m_clip->rect()))
        return;
    if (m_mask)
        painter.drawMasked(*this, *m_mask.node());
    else
        draw(painter);
}

void Container::draw(Painter& painter)
{
    // Later children are drawn over earlier ones.
    for (const auto& child : m_children)
        painter.drawNode(*child);
}

// The matrix must lead all the way to the target, since the state's matrix is not applied here as
// it is in image(). Alpha, blend and clip still come from the state.
void Painter::addImage(const Texture& texture, const Matrix& matrix, const Tint& tint, Smoothing smoothing)
{
    const uint64_t color = packTint(tint, m_state);
    uint32_t unit;
    DrawVertex* const out
        = m_list.addQuads(texture.page(), smoothing, m_state.blendFactors, m_state.clip, 1, unit);
    // The quad covers just the stored part of the texture, moved to where it belongs in the
    // picture.
    const Point offset = texture.storedOffset();
    Corners(matrix, offset.x, offset.y, texture.storedWidth(), texture.storedHeight())
        .write(out, texture.span(), { color, color, color, color }, unit);
}

void Painter::image(
    const Texture& texture, const Matrix& place, std::span<const Tint, 4> corners, Smoothing smoothing)
{
    const uint64_t colors[4] { packTint(corners[0], m_state), packTint(corners[1], m_state),
        packTint(corners[2], m_state), packTint(corners[3], m_state) };
    uint32_t unit;
    DrawVertex* const out
        = m_list.addQuads(texture.page(), smoothing, m_state.blendFactors, m_state.clip, 1, unit);
    const Point offset = texture.storedOffset();
    Corners(place.then(m_state.matrix), offset.x, offset.y, texture.storedWidth(), texture.storedHeight())
        .write(out, texture.span(), colors, unit);
}

void Painter::quads(const Texture& texture, std::span<const MeshVertex> vertices, Smoothing smoothing)
{
    // Room is asked for whole quads while the loop writes every vertex, so a remainder would not
    // fit.
    assert(vertices.size() % 4 == 0);
    if (vertices.empty())
        return;
    uint32_t unit;
    DrawVertex* out = m_list.addQuads(texture.page(), smoothing, m_state.blendFactors, m_state.clip,
        static_cast<uint32_t>(vertices.size() / 4), unit);
    const auto& matrix = m_state.matrix;
    const auto a = static_cast<float>(matrix.a), b = static_cast<float>(matrix.b),
               c = static_cast<float>(matrix.c), d = static_cast<float>(matrix.d),
               tx = static_cast<float>(matrix.tx), ty = static_cast<float>(matrix.ty);
    // Packing is repeated only when the tint changes. Reading the first vertex relies on the check
    // for empty input above.
    Tint tint = vertices[0].tint; // Neighbours mostly share theirs.
    uint64_t color = packTint(tint, m_state);
    for (const auto& vertex : vertices) {
        if (vertex.tint != tint) {
            tint = vertex.tint;
            color = packTint(tint, m_state);
        }
        *out++ = { a * vertex.x + c * vertex.y + tx, b * vertex.x + d * vertex.y + ty, vertex.u, vertex.v,
            color, unit };
    }
}

// With a white texture the colour is that of the tint alone, and the span takes in the whole page.
void Painter::rect(const Rect& rect, const Tint& tint)
{
    const uint64_t color = packTint(tint, m_state);
    uint32_t unit;
    DrawVertex* const out
        = m_list.addQuads(whitePage(), Smoothing::None, m_state.blendFactors, m_state.clip, 1, unit);
    Corners(m_state.matrix, rect.x, rect.y, rect.width, rect.height)
        .write(out, { 0, 0, 1, 1 }, { color, color, color, color }, unit);
}
