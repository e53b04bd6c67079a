/*
 * Draws glyphs and their soft edges once, packs them onto shared texture pages and answers later
 * requests from a table. A request becomes a key of font, glyph, size and blur; on a miss the
 * coverage is drawn or scaled, blurred if an edge is wanted, and handed to store(), which finds
 * room, copies the pixels and records the cell. When a new page would exceed the limit, pages and
 * cells are dropped together, so a cell reference must not be kept across requests.
 */
#include "platform/text/GlyphAtlas.h"

#include "platform/text/BitmapFont.h"
#include "platform/text/FontFace.h"

namespace {

constexpr int kPageSize = 1024;
// Beyond these the atlas starts afresh; texts on the screen keep the old pages until they change.
constexpr size_t kMaxPages = 12;
constexpr int kMargin = 1; // Between cells, so that neighbours do not bleed in.
constexpr uint32_t kPictureFont = 0x80000000;

// Spreads the coverage evenly over an ellipse around each pixel.
GlyphCoverage blurred(const GlyphCoverage& source, const GlyphBlur& blur)
{
    // The source must not be empty. A blur of 4 gives a radius of 2 and a padding of 2 on both
    // sides, so a glyph 10 wide becomes 14 wide.
    const float radiusX = std::max(blur.x / 2, 0.5f), radiusY = std::max(blur.y / 2, 0.5f);
    const int padX = static_cast<int>(std::ceil(radiusX)), padY = static_cast<int>(std::ceil(radiusY));
    GlyphCoverage result;
    result.width = source.width + 2 * padX;
    result.height = source.height + 2 * padY;
    result.left = source.left - padX;
    // `top` counts upwards from the pen, so the padding is added here but taken from `left`.
    result.top = source.top + padY;
    result.values.resize(static_cast<size_t>(result.width) * result.height);

    // Sums along each row turn a span of any length into one subtraction.
    const int sumWidth = source.width + 1;
    // A row has one entry more than it has pixels, entry n being the sum of the first n. Pixels
    // 10, 20, 30 give 0, 10, 30, 60, and the last two pixels together are 60 - 10.
    std::vector<float> sums(static_cast<size_t>(sumWidth) * source.height);
    for (int y = 0; y < source.height; ++y) {
        float sum = 0;
        for (int x = 0; x < source.width; ++x) {
            sum += source.values[static_cast<size_t>(y) * source.width + x];
            sums[static_cast<size_t>(y) * sumWidth + x + 1] = sum;
        }
    }
    // Interpolates, so a span may end within a pixel: in that row, 1.5 gives 10 + 0.5 * 20 = 20.
    // Clamping lets the parts of a span outside the glyph add nothing.
    const auto sumUpTo = [&](const float* row, float x) {
        x = std::clamp(x, 0.0f, static_cast<float>(source.width));
        // At the right end x equals the width; stopping one short keeps row[whole + 1] inside this
        // row.
        const int whole = std::min(static_cast<int>(x), source.width - 1);
        return row[whole] + (x - static_cast<float>(whole)) * (row[whole + 1] - row[whole]);
    };

    std::vector<float> halfWidths;
    float area = 0;
    // Half the ellipse's width at each row distance. With both radii 2, the middle row gets 2.5
    // and the outermost 2.5 * sqrt(1 - 0.8 * 0.8) = 1.5. Rounding up the padding can bring `part`
    // above 1, as 2 / 1.7 for a radius of 1.2; the max() then keeps the root real.
    for (int dy = -padY; dy <= padY; ++dy) {
        const float part = static_cast<float>(dy) / (radiusY + 0.5f);
        halfWidths.push_back((radiusX + 0.5f) * std::sqrt(std::max(0.0f, 1 - part * part)));
        area += 2 * halfWidths.back();
    }
    // Divided by the area, a fully covered surrounding stays at full coverage for strength 1. A
    // higher strength overshoots, hence the limit of 255 below.
    const float factor = blur.strength / area;
    for (int y = 0; y < result.height; ++y) {
        for (int x = 0; x < result.width; ++x) {
            // The pixel's centre in the source's coordinates: column padX of the result lies over
            // column 0 of the glyph.
            const float middle = static_cast<float>(x - padX) + 0.5f;
            float sum = 0;
            for (int dy = -padY; dy <= padY; ++dy) {
                const int row = y - padY + dy;
                if (row < 0 || row >= source.height)
                    continue;
                const float half = halfWidths[static_cast<size_t>(dy + padY)];
                const float* sumRow = sums.data() + static_cast<size_t>(row) * sumWidth;
                sum += sumUpTo(sumRow, middle + half) - sumUpTo(sumRow, middle - half);
            }
            result.values[static_cast<size_t>(y) * result.width + x]
                = static_cast<uint8_t>(std::min(255.0f, sum * factor + 0.5f));
        }
    }
    return result;
}

// The edge must have been blurred from this same glyph. Its padding then makes dx and dy positive
// and keeps the indices below within the edge.
void cutOut(GlyphCoverage& edge, const GlyphCoverage& glyph)
{
    const int dx = glyph.left - edge.left, dy = edge.top - glyph.top;
    for (int y = 0; y < glyph.height; ++y) {
        for (int x = 0; x < glyph.width; ++x) {
            // The glyph's own soft rim keeps its ground.
            const float covered = glyph.values[static_cast<size_t>(y) * glyph.width + x] / 255.0f;
            uint8_t& value = edge.values[static_cast<size_t>(y + dy) * edge.width + x + dx];
            // The fourth power spares half covered pixels: coverage 0.5 leaves about 94 percent of
            // the edge, full coverage leaves nothing.
            value = static_cast<uint8_t>(value * (1 - covered * covered * covered * covered));
        }
    }
}

GlyphCoverage makeEdge(const GlyphCoverage& glyph, const GlyphBlur& blur)
{
    // blurred() reads at least one column per row, so blanks must leave before it.
    if (glyph.values.empty())
        return {};
    GlyphCoverage edge = blurred(glyph, blur);
    if (blur.isHollow)
        cutOut(edge, glyph);
    return edge;
}

// A glyph's part of the picture, scaled.
GlyphCoverage scaledPicture(const BitmapFont& font, const BitmapFontData::Glyph& glyph, double scale)
{
    const Ref<Bitmap>& bitmap = font.picture().page().bitmap;
    const Rect area = Rect { font.picture().region().x + glyph.x, font.picture().region().y + glyph.y,
        static_cast<double>(glyph.width), static_cast<double>(glyph.height) };
    GlyphCoverage result;
    // The loops below read the bitmap's rows directly, so a glyph reaching past its right or
    // bottom is given up as empty.
    if (!bitmap || area.isEmpty() || area.right() > bitmap->width() || area.bottom() > bitmap->height())
        return result;
    result.width = std::clamp(static_cast<int>(std::lround(glyph.width * scale)), 1, kPageSize);
    result.height = std::clamp(static_cast<int>(std::lround(glyph.height * scale)), 1, kPageSize);
    result.values.resize(static_cast<size_t>(result.width) * result.height);
    for (int y = 0; y < result.height; ++y) {
        // A target pixel averages the block of source pixels it stands for: from 10 rows to 4, row
        // 1 takes source rows 2 to 4. When enlarging, a block can come out empty, as row 0 does
        // from 2 rows to 4; it then takes one row, which also keeps the divisor above zero.
        const int top = static_cast<int>(area.y) + y * glyph.height / result.height;
        const int bottom
            = std::max(top + 1, static_cast<int>(area.y) + (y + 1) * glyph.height / result.height);
        for (int x = 0; x < result.width; ++x) {
            const int left = static_cast<int>(area.x) + x * glyph.width / result.width;
            const int right
                = std::max(left + 1, static_cast<int>(area.x) + (x + 1) * glyph.width / result.width);
            // Just the fourth byte of a pixel counts; the picture's colours play no part in its
            // edge.
            int sum = 0;
            for (int row = top; row < bottom; ++row) {
                for (int column = left; column < right; ++column)
                    sum += bitmap->row(row)[column * 4 + 3];
            }
            result.values[static_cast<size_t>(y) * result.width + x]
                = static_cast<uint8_t>(sum / ((bottom - top) * (right - left)));
        }
    }
    return result;
}

// Sizes that round to the same 64th share a cell. Bold at 12.5 gives 800 * 2 + 1 = 1601.
uint32_t sizeKey(double size, bool isBold)
{
    return static_cast<uint32_t>(std::lround(size * 64)) << 1 | isBold;
}

}

GlyphAtlas& GlyphAtlas::instance()
{
    static GlyphAtlas& atlas = *new GlyphAtlas;
    return atlas;
}

size_t GlyphAtlas::KeyHash::operator()(const Key& key) const
{
    // The vertical blur and the hollow flag are left out: keys differing just in these collide but
    // still compare as different.
    uint64_t hash = (static_cast<uint64_t>(key.font) << 32 | key.glyph) * 0x9E3779B97F4A7C15;
    hash = (hash ^ hash >> 29 ^ key.size) * 0xBF58476D1CE4E5B9;
    return hash ^ hash >> 32 ^ static_cast<size_t>(key.blur.x * 64 + key.blur.strength * 4096);
}

const GlyphAtlas::Cell& GlyphAtlas::glyph(FontFace& face, uint32_t glyph, double pixels, bool isBold)
{
    const Key key { .font = face.id(), .glyph = glyph, .size = sizeKey(pixels, isBold), .blur = {} };
    const auto found = m_cells.find(key);
    return found != m_cells.end() ? found->second : store(key, face.draw(glyph, pixels, isBold));
}

const GlyphAtlas::Cell& GlyphAtlas::edge(
    FontFace& face, uint32_t glyph, double pixels, bool isBold, const GlyphBlur& blur)
{
    const Key key { .font = face.id(), .glyph = glyph, .size = sizeKey(pixels, isBold), .blur = blur };
    const auto found = m_cells.find(key);
    return found != m_cells.end() ? found->second
                                  : store(key, makeEdge(face.draw(glyph, pixels, isBold), blur));
}

const GlyphAtlas::Cell& GlyphAtlas::edge(
    const BitmapFont& font, char32_t character, double scale, const GlyphBlur& blur)
{
    // The high bit keeps a picture font apart from a face with the same number. The character
    // itself serves as the glyph, and the scale takes the place of the pixel size.
    const Key key {
        .font = font.id() | kPictureFont, .glyph = character, .size = sizeKey(scale, false), .blur = blur
    };
    const auto found = m_cells.find(key);
    if (found != m_cells.end())
        return found->second;
    const BitmapFontData::Glyph* glyph = font.glyph(character);
    return store(key, glyph ? makeEdge(scaledPicture(font, *glyph, scale), blur) : GlyphCoverage());
}

// Coverage that is empty or finds no room is recorded too, with a null page, so it is not drawn
// again at the next request. The key must not refer into the table, since findRoom() may clear it.
const GlyphAtlas::Cell& GlyphAtlas::store(const Key& key, const GlyphCoverage& coverage)
{
    Cell cell;
    Page* page = nullptr;
    int left = 0, top = 0;
    if (!coverage.values.empty() && findRoom(coverage.width, coverage.height, page, left, top)) {
        TexturePage& pixels = page->texture->page();
        for (int y = 0; y < coverage.height; ++y) {
            uint8_t* target = pixels.bitmap->row(top + y) + left * 4;
            const uint8_t* source = coverage.values.data() + static_cast<size_t>(y) * coverage.width;
            for (int x = 0; x < coverage.width; ++x)
                std::fill_n(target + x * 4, 4, source[x]);
        }
        // The rows since the last upload.
        const bool isFirst = !std::exchange(pixels.isChanged, true);
        // The first change starts the range of rows afresh, later ones widen it: glyphs on rows 1
        // to 20 and 40 to 60 leave 1 to 60. The bottom is exclusive.
        pixels.changedTop = isFirst ? top : std::min(pixels.changedTop, top);
        pixels.changedBottom = std::max(isFirst ? 0 : pixels.changedBottom, top + coverage.height);
        cell.page = page->texture.get();
        cell.region = { static_cast<double>(left), static_cast<double>(top),
            static_cast<double>(coverage.width), static_cast<double>(coverage.height) };
        cell.left = static_cast<float>(coverage.left);
        cell.top = static_cast<float>(coverage.top);
    }
    return m_cells.insert_or_assign(key, cell).first->second;
}

bool GlyphAtlas::findRoom(int width, int height, Page*& page, int& x, int& y)
{
    // A side above 1022 pixels is refused here, before a page is added or the others are dropped
    // for it.
    if (width + 2 * kMargin > kPageSize || height + 2 * kMargin > kPageSize)
        return false;
    for (Page& candidate : m_pages) {
        if (findRoom(candidate, width, height, x, y)) {
            page = &candidate;
            return true;
        }
    }
    // Cells point to textures without owning them, so they must go together with the pages.
    if (m_pages.size() >= kMaxPages) {
        m_pages.clear();
        m_cells.clear();
    }
    m_pages.push_back({ .texture = Texture::fromBitmap(make<Bitmap>(kPageSize, kPageSize)) });
    page = &m_pages.back();
    // store() goes on writing later glyphs into this bitmap.
    page->texture->page().keepsBitmap = true;
    return findRoom(*page, width, height, x, y);
}

// Cells stand side by side on shelves of about their own height.
bool GlyphAtlas::findRoom(Page& page, int width, int height, int& x, int& y)
{
    // The height includes the gap below. A need of 20 accepts shelves from 20 to 30 high, the
    // lowest first, so small glyphs do not waste tall shelves.
    const int needed = height + kMargin;
    Shelf* best = nullptr;
    for (Shelf& shelf : page.shelves) {
        if (shelf.height >= needed && shelf.height <= needed + needed / 3 + 4
            && shelf.used + width + kMargin <= kPageSize && (!best || shelf.height < best->height))
            best = &shelf;
    }
    if (!best) {
        // Rounding up to a multiple of 4 lets slightly different heights share a shelf: 21 becomes
        // 24.
        const int shelfHeight = (needed + 3) / 4 * 4;
        if (page.used + shelfHeight + kMargin > kPageSize)
            return false;
        // `page.used` leaves out the margin at the top of the page, so it is added here and in the
        // check above.
        page.shelves.push_back({ .top = page.used + kMargin, .height = shelfHeight, .used = kMargin });
        page.used += shelfHeight;
        best = &page.shelves.back();
    }
    x = best->used;
    y = best->top;
    best->used += width + kMargin;
    return true;
}
