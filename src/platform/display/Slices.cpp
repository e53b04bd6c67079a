/*
 * Draws a texture in three or nine pieces so that its ends or corners survive stretching. The
 * texture classes hold the cuts and force them into the texture's size once, when they are made.
 * On each draw cutInThree maps the cuts of an axis to the node's box, and drawPieces crosses both
 * axes into quads, leaving out empty pieces and trimmed margins.
 */
#include "platform/display/Slices.h"

namespace {

// The middle keeps at least one pixel of the texture, so that there is something to stretch.
void holdMiddle(double& first, double& middle, double length)
{
    const double least = std::min(1.0, length);
    // The first region gives way to the middle: with length 10, first 12 and middle 5 become 9 and
    // 1. This must come before the next line, whose upper limit depends on it.
    first = std::clamp(first, 0.0, length - least);
    middle = std::clamp(middle, least, length - first);
}

}

ThreeSliceTextures::ThreeSliceTextures(Ref<Texture> texture, double first, double middle, SliceAxis axis)
    : m_texture(std::move(texture))
    , m_first(first)
    , m_middle(middle)
    , m_axis(axis)
{
    // Reads the member, as the parameter has been moved from. The texture must not be null.
    holdMiddle(m_first, m_middle, axis == SliceAxis::Horizontal ? m_texture->width() : m_texture->height());
}

NineSliceTextures::NineSliceTextures(Ref<Texture> texture, Rect centre)
    : m_texture(std::move(texture))
    , m_centre(centre)
{
    holdMiddle(m_centre.x, m_centre.width, m_texture->width());
    holdMiddle(m_centre.y, m_centre.height, m_texture->height());
}

void SliceNode::setBox(double width, double height)
{
    m_width = std::max(width, 0.0);
    m_height = std::max(height, 0.0);
}

// Ends that don't fit into the target shrink together.
SliceNode::Cuts SliceNode::cutInThree(
    double sourceLength, double first, double middle, double targetLength, double endScale)
{
    // With a source of 30 cut at 10 and 20, a target of 50 is cut at 10 and 40. A target of 15 is
    // too short for ends of 20, so the scale drops to 0.75 and both cuts fall on 7.5, which leaves
    // the middle empty.
    const double last = sourceLength - first - middle;
    const double ends = (first + last) * endScale;
    if (ends > targetLength)
        endScale *= targetLength / ends;
    return { { 0, first, first + middle, sourceLength },
        { 0, first * endScale, targetLength - last * endScale, targetLength }, 3 };
}

void SliceNode::drawPieces(
    Painter& painter, const Texture& texture, const Cuts& across, const Cuts& down) const
{
    struct Piece {
        double sourceBegin, sourceEnd, targetBegin, targetEnd;
    };
    // A stretched middle begins half a pixel further in, else its neighbours would smear into it. Of a
    // trimmed texture only the stored part is drawn.
    const auto piece = [](const Cuts& cuts, int i, double storedBegin, double storedEnd) -> Piece {
        const double begin = cuts.source[i], end = cuts.source[i + 1];
        const double targetBegin = cuts.target[i], targetEnd = cuts.target[i + 1];
        // An empty piece comes back as all zeros, which the loop below recognises by its target
        // and skips.
        if (end <= begin || targetEnd <= targetBegin)
            return {};
        const double stretch = (targetEnd - targetBegin) / (end - begin);
        // The inset grows with the stretch: 10 units drawn over 40 give a stretch of 4 and an
        // inset of 0.375. Near a stretch of 1 it goes to 0, so nothing jumps when a box grows past
        // the texture's size.
        const double inset = cuts.pieces == 3 && i == 1 && stretch > 1 ? (1 - 1 / stretch) / 2 : 0;
        const double from = std::max(begin, storedBegin), to = std::min(end, storedEnd);
        if (to <= from)
            return {};
        // Only the source is inset; the target edges stay, so that neighbours meet without a gap.
        // Trimmed margins keep their place: if 0 to 10 is drawn over 20 and storage begins at 3,
        // the quad begins at 6.
        return { from + inset, to - inset, targetBegin + (from - begin) * stretch,
            targetBegin + (to - begin) * stretch };
    };
    const Point offset = texture.storedOffset();
    const double right = offset.x + texture.storedWidth(), bottom = offset.y + texture.storedHeight();
    const double density = texture.density();
    // Leads from texture units to page units. With a region at 100, density 2 and offset 3 this is
    // 47, so source 3 lands on 50, the start of the region.
    const double pageX = texture.region().x / density - offset.x;
    const double pageY = texture.region().y / density - offset.y;
    const double pageWidth = texture.page().width() / density, pageHeight = texture.page().height() / density;

    // Room for nine pieces of four corners; only the first count entries are handed on.
    std::array<MeshVertex, 36> vertices;
    size_t count = 0;
    const Tint tint = Tint::rgb(m_color);
    for (int row = 0; row < down.pieces; ++row) {
        const Piece y = piece(down, row, offset.y, bottom);
        for (int column = 0; column < across.pieces; ++column) {
            const Piece x = piece(across, column, offset.x, right);
            if (x.targetEnd <= x.targetBegin || y.targetEnd <= y.targetBegin)
                continue;
            const auto corner = [&](double targetX, double targetY, double sourceX, double sourceY) {
                vertices[count++] = { static_cast<float>(targetX), static_cast<float>(targetY),
                    static_cast<float>((sourceX + pageX) / pageWidth),
                    static_cast<float>((sourceY + pageY) / pageHeight), tint };
            };
            corner(x.targetBegin, y.targetBegin, x.sourceBegin, y.sourceBegin);
            corner(x.targetEnd, y.targetBegin, x.sourceEnd, y.sourceBegin);
            corner(x.targetBegin, y.targetEnd, x.sourceBegin, y.sourceEnd);
            corner(x.targetEnd, y.targetEnd, x.sourceEnd, y.sourceEnd);
        }
    }
    painter.quads(texture, { vertices.data(), count }, Smoothing::Bilinear);
}

ThreeSlice::ThreeSlice(Ref<ThreeSliceTextures> textures)
    : m_textures(std::move(textures))
{
    // Without textures the box stays 0 by 0, and setTextures does not change that, so nothing is
    // drawn until a size is set.
    if (m_textures)
        setBox(m_textures->texture()->width(), m_textures->texture()->height());
}

void ThreeSlice::dispose()
{
    m_textures = nullptr;
    Node::dispose();
}

void ThreeSlice::draw(Painter& painter)
{
    if (!m_textures || m_width <= 0 || m_height <= 0)
        return;
    const auto& texture = *m_textures->texture();
    const double width = texture.width(), height = texture.height();
    // The scale of the ends divides by one of these sizes.
    if (width <= 0 || height <= 0)
        return;
    const double first = m_textures->first(), middle = m_textures->middle();
    // The ends scale with the side across the axis: a texture 20 high in a box 40 high doubles
    // them, so a first region of 15 becomes 30 wide. The other axis is a single piece and gets no
    // inset.
    if (m_textures->axis() == SliceAxis::Horizontal)
        drawPieces(painter, texture, cutInThree(width, first, middle, m_width, m_height / height),
            { { 0, height }, { 0, m_height }, 1 });
    else
        drawPieces(painter, texture, { { 0, width }, { 0, m_width }, 1 },
            cutInThree(height, first, middle, m_height, m_width / width));
}

NineSlice::NineSlice(Ref<NineSliceTextures> textures)
    : m_textures(std::move(textures))
{
    if (m_textures)
        setBox(m_textures->texture()->width(), m_textures->texture()->height());
}

void NineSlice::dispose()
{
    m_textures = nullptr;
    Node::dispose();
}

void NineSlice::draw(Painter& painter)
{
    if (!m_textures || m_width <= 0 || m_height <= 0)
        return;
    const auto& texture = *m_textures->texture();
    const Rect& centre = m_textures->centre();
    // Scale 1 keeps corners at their own size until a side is too short for them; each axis then
    // shrinks by itself.
    drawPieces(painter, texture, cutInThree(texture.width(), centre.x, centre.width, m_width, 1),
        cutInThree(texture.height(), centre.y, centre.height, m_height, 1));
}
