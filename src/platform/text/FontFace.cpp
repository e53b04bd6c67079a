/*
 * Opens a scalable font in two libraries over the same bytes: HarfBuzz turns words into glyph
 * numbers and positions, and FreeType draws a glyph as coverage values. Shaped measures are in
 * parts of the font's size, so one result serves every size; they are cached by word and by
 * character. Drawing takes a size in pixels and caches nothing here.
 */
#include "platform/text/FontFace.h"

#include "platform/value/TextUnits.h"

#include <ft2build.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace {

constexpr size_t kMostWords = 20000; // Kept shaped; players' texts bring ever new ones.
constexpr double kBoldness = 1 / 26.0; // Stroke width added, in parts of the size.

FT_Library library()
{
    static const FT_Library instance = [] {
        FT_Library result = nullptr;
        FT_Init_FreeType(&result);
        return result;
    }();
    return instance;
}

FT_F26Dot6 toFixed(double value) { return static_cast<FT_F26Dot6>(std::lround(value * 64)); }

}

// The bytes move into a vector on the heap, which the blob only points to; the blob's last release
// deletes it.
Ref<FontFace> FontFace::fromBytes(std::vector<uint8_t> file, int index)
{
    auto* bytes = new std::vector<uint8_t>(std::move(file)); // The blob's own.
    return fromBlob(hb_blob_create(reinterpret_cast<const char*>(bytes->data()),
                        static_cast<unsigned>(bytes->size()), HB_MEMORY_MODE_READONLY, bytes,
                        [](void* data) { delete static_cast<std::vector<uint8_t>*>(data); }),
        index);
}

Ref<FontFace> FontFace::fromFile(const String& path, int index)
{
    hb_blob_t* blob = hb_blob_create_from_file_or_fail(path.c_str());
    return blob ? fromBlob(blob, index) : nullptr;
}

// Takes over the caller's reference to the blob: the new face keeps it, and a failure releases it.
// Fonts with nothing but bitmaps are refused.
Ref<FontFace> FontFace::fromBlob(hb_blob_t* blob, int index)
{
    unsigned length = 0;
    const char* data = hb_blob_get_data(blob, &length);
    FT_Face face = nullptr;
    const bool isRead = length > 0
        && FT_New_Memory_Face(library(), reinterpret_cast<const FT_Byte*>(data), length, index, &face) == 0;
    if (isRead && FT_IS_SCALABLE(face))
        return Ref<FontFace>::adopt(new FontFace(blob, face, index));
    if (isRead)
        FT_Done_Face(face);
    hb_blob_destroy(blob);
    return nullptr;
}

FontFace::FontFace(hb_blob_t* blob, FT_FaceRec_* face, int index)
    : m_blob(blob)
    , m_face(face)
    , m_buffer(hb_buffer_create())
{
    static uint32_t lastId = 0;
    m_id = ++lastId;
    FT_Select_Charmap(face, FT_ENCODING_UNICODE);
    hb_face_t* shapingFace = hb_face_create(blob, static_cast<unsigned>(index));
    m_font = hb_font_create(shapingFace);
    // At least 1, as shapeWord divides by it.
    m_unitsPerEm = static_cast<float>(std::max(1u, hb_face_get_upem(shapingFace)));
    // The HarfBuzz font holds its own reference to this face.
    hb_face_destroy(shapingFace);
}

FontFace::~FontFace()
{
    hb_buffer_destroy(m_buffer);
    hb_font_destroy(m_font);
    // FreeType reads straight from the blob's memory, so its face goes before the blob.
    FT_Done_Face(m_face);
    hb_blob_destroy(m_blob);
}

bool FontFace::has(char32_t character)
{
    const auto known = m_characters.find(character);
    // Glyph 0 stands for a character that the font lacks.
    return known != m_characters.end() ? known->second.glyph != 0 : FT_Get_Char_Index(m_face, character) != 0;
}

FontFace::ShapedGlyph FontFace::shape(char32_t character)
{
    const auto found = m_characters.find(character);
    if (found != m_characters.end())
        return found->second;
    String text;
    appendCharacter(text, character);
    const auto shaped = shapeWord(text);
    ShapedGlyph glyph = shaped.empty() ? ShapedGlyph {} : shaped[0];
    return m_characters.emplace(character, glyph).first->second;
}

// The span points into the cache and holds until a later call empties it. shape can cause that
// too, as it comes through here with each new character.
std::span<const FontFace::ShapedGlyph> FontFace::shapeWord(std::string_view word)
{
    const auto found = m_words.find(word);
    if (found != m_words.end())
        return found->second;
    if (m_words.size() >= kMostWords)
        m_words.clear();

    hb_buffer_clear_contents(m_buffer);
    hb_buffer_add_utf8(
        m_buffer, word.data(), static_cast<int>(word.size()), 0, static_cast<int>(word.size()));
    // Clearing the buffer also forgot script, direction and language, so they are guessed anew for
    // each word.
    hb_buffer_guess_segment_properties(m_buffer);
    hb_shape(m_font, m_buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(m_buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(m_buffer, &count);
    std::vector<ShapedGlyph> glyphs;
    glyphs.reserve(count);
    for (unsigned i = 0; i < count; ++i) {
        // An advance of 1024 in a font of 2048 units per em becomes 0.5. The offset is a byte
        // position in the word, and several glyphs may share one. HarfBuzz counts y upwards, the
        // result downwards.
        glyphs.push_back({
            .glyph = infos[i].codepoint,
            .offset = infos[i].cluster,
            .advance = std::max(0.0f, static_cast<float>(positions[i].x_advance) / m_unitsPerEm),
            .dx = static_cast<float>(positions[i].x_offset) / m_unitsPerEm,
            .dy = -static_cast<float>(positions[i].y_offset) / m_unitsPerEm,
        });
    }
    return m_words.emplace(word, std::move(glyphs)).first->second;
}

GlyphCoverage FontFace::draw(uint32_t glyph, double pixels, bool isBold)
{
    GlyphCoverage result;
    // At 72 dots per inch a point is a pixel, and width 0 means the same as the height: 16 pixels
    // are passed as 1024.
    if (FT_Set_Char_Size(m_face, 0, toFixed(pixels), 72, 72) != 0)
        return result;
    // Light hinting keeps level strokes crisp and leaves the widths alone.
    if (FT_Load_Glyph(m_face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0)
        return result;
    FT_GlyphSlot slot = m_face->glyph;
    if (isBold && slot->format == FT_GLYPH_FORMAT_OUTLINE) {
        // At 26 pixels the strokes gain 1 pixel, 64 in FreeType's units. The outline grows to the
        // right and up, so it is moved back by half, 32, to stay centred.
        const FT_Pos strength = toFixed(pixels * kBoldness);
        FT_Outline_Embolden(&slot->outline, strength);
        FT_Outline_Translate(&slot->outline, -strength / 2, -strength / 2);
    }
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0 || slot->bitmap.pixel_mode != FT_PIXEL_MODE_GRAY)
        return result;
    const FT_Bitmap& bitmap = slot->bitmap;
    result.width = static_cast<int>(bitmap.width);
    result.height = static_cast<int>(bitmap.rows);
    result.left = slot->bitmap_left;
    result.top = slot->bitmap_top;
    result.values.resize(static_cast<size_t>(result.width) * result.height);
    // Copied row by row, as FreeType may pad its rows: pitch is the step from one to the next,
    // while the result is packed.
    for (int y = 0; y < result.height; ++y)
        std::copy_n(bitmap.buffer + static_cast<ptrdiff_t>(y) * bitmap.pitch, result.width,
            result.values.begin() + static_cast<ptrdiff_t>(y) * result.width);
    return result;
}
