/*
 * Gets letter shapes out of the system's font in two ways: FreeType gives single glyphs as SVG
 * paths with their measures, and HarfBuzz cuts a smaller font file that holds only the wanted
 * characters. Both open the file that FontOutlines::file names and take the same face of it. A
 * font that can't be read or cut throws a SourceFault, while a character without a glyph is just
 * an empty answer. The list of usual characters at the end stands by itself and comes from the
 * GB2312 table of iconv.
 */
#include "pack/FontOutlines.h"

#include "pack/Source.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb-subset.h>
#include <iconv.h>

namespace {

constexpr int kSimplifiedChinese = 2; // Face of the collection; 0 is Japanese.
// letterDrawing divides by the same 1000, so the two have to change together.
constexpr double kSize = 1000;

// Fonts count y upwards and SVG downwards, hence the minus: 120, 700 becomes "120 -700 ". The
// space at the end lets points be strung together.
String point(const FT_Vector& vector)
{
    return numberToText(static_cast<double>(vector.x)) + " " + numberToText(static_cast<double>(-vector.y))
        + " ";
}

}

struct FontOutlines::State {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
};

// The bold file is looked for in the folder of the regular one, under a fixed name.
std::filesystem::path FontOutlines::file(Weight weight)
{
    const std::filesystem::path regular = LANTERNWARD_BUILT_IN_FONT;
    return weight == Weight::Regular ? regular : regular.parent_path() / "NotoSansCJK-Bold.ttc";
}

FontOutlines::FontOutlines(Weight weight)
    : m_state(std::make_unique<State>())
{
    // FreeType answers 0 for success, so the face is opened only once the library is there, and
    // either failure leads to the throw.
    if (FT_Init_FreeType(&m_state->library)
        || FT_New_Face(m_state->library, file(weight).c_str(), kSimplifiedChinese, &m_state->face))
        throw SourceFault(file(weight).string() + " cannot be read");
}

FontOutlines::~FontOutlines()
{
    // The face belongs to the library, which frees its faces when it goes; the other order would
    // touch a freed face.
    FT_Done_Face(m_state->face);
    FT_Done_FreeType(m_state->library);
}

// Loading fills the one glyph slot of the face, even though the method is const, so threads must
// not share an object.
std::optional<FontOutlines::Glyph> FontOutlines::glyph(char32_t character) const
{
    const FT_UInt index = FT_Get_Char_Index(m_state->face, character);
    // Index 0 means that the font lacks the character. Without scaling, the outline comes in the
    // font's own units, untouched by hinting.
    if (!index || FT_Load_Glyph(m_state->face, index, FT_LOAD_NO_SCALE))
        return std::nullopt;
    const FT_GlyphSlot slot = m_state->face->glyph;
    const double scale = kSize / m_state->face->units_per_EM; // These fonts have 1000 units already.
    Glyph glyph { {}, 0, 0, 0, 0, static_cast<double>(slot->metrics.horiAdvance) * scale };
    // FreeType calls these for each piece of the outline and hands them the path as a bare
    // pointer. They capture nothing, since they must turn into plain function pointers, and any
    // answer but 0 would stop the walk. The two zeros at the end leave the coordinates unshifted.
    const FT_Outline_Funcs toPath {
        [](const FT_Vector* to, void* path) {
            *static_cast<String*>(path) += "M" + point(*to);
            return 0;
        },
        [](const FT_Vector* to, void* path) {
            *static_cast<String*>(path) += "L" + point(*to);
            return 0;
        },
        [](const FT_Vector* control, const FT_Vector* to, void* path) {
            *static_cast<String*>(path) += "Q" + point(*control) + point(*to);
            return 0;
        },
        [](const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* path) {
            *static_cast<String*>(path) += "C" + point(*first) + point(*second) + point(*to);
            return 0;
        },
        0,
        0,
    };
    FT_Outline_Decompose(&slot->outline, &toPath, &glyph.path);
    FT_BBox box;
    // This box encloses the control points of the curves as well, so it may be larger than the
    // shape but cuts nothing off.
    FT_Outline_Get_CBox(&slot->outline, &box);
    glyph.left = static_cast<double>(box.xMin) * scale;
    glyph.right = static_cast<double>(box.xMax) * scale;
    // Turning y over swaps the ends: a yMax of 700 gives a top of -700, and a yMin of -200 a
    // bottom of 200.
    glyph.top = static_cast<double>(-box.yMax) * scale;
    glyph.bottom = static_cast<double>(-box.yMin) * scale;
    return glyph;
}

Bytes cutFont(FontOutlines::Weight weight, const std::u32string& characters)
{
    const std::filesystem::path file = FontOutlines::file(weight);
    // Ties each HarfBuzz object to its own destroy function, so that all are released on the throw
    // below too.
    const auto own = [](auto* object, auto destroy) {
        return std::unique_ptr<std::remove_pointer_t<decltype(object)>, decltype(destroy)>(object, destroy);
    };
    const auto blob = own(hb_blob_create_from_file(file.c_str()), hb_blob_destroy);
    const auto face = own(hb_face_create(blob.get(), kSimplifiedChinese), hb_face_destroy);
    const auto input = own(hb_subset_input_create_or_fail(), hb_subset_input_destroy);
    for (const char32_t character : characters)
        hb_set_add(hb_subset_input_unicode_set(input.get()), character);
    // Leaves out the hinting instructions, which makes the file smaller.
    hb_subset_input_set_flags(input.get(), HB_SUBSET_FLAGS_NO_HINTING);
    const auto cut = own(hb_subset_or_fail(face.get(), input.get()), hb_face_destroy);
    if (!cut)
        throw SourceFault(file.string() + " cannot be cut");
    // The data belongs to this blob, so the bytes are copied out before it is released.
    const auto content = own(hb_face_reference_blob(cut.get()), hb_blob_destroy);
    unsigned length = 0;
    const char* const data = hb_blob_get_data(content.get(), &length);
    return Bytes(data, data + length);
}

std::u32string commonCharacters()
{
    std::u32string characters;
    // Both ends of each range are included.
    for (const auto& [from, to] :
        { std::pair(0x20, 0x7E), { 0xA0, 0xFF }, { 0x2010, 0x2026 }, { 0x2030, 0x203B }, { 0x2190, 0x2193 },
            { 0x25A0, 0x25CF }, { 0x2605, 0x2606 }, { 0x3000, 0x301F }, { 0xFF01, 0xFF5E } })
        for (int code = from; code <= to; ++code)
            characters += static_cast<char32_t>(code);
    // The set of 1980 holds what newspapers and names need: 6,763 characters in rows of 94.
    const iconv_t converter = iconv_open("UTF-32LE", "GB2312");
    // These 72 rows of 94 have 6,768 places. Five are unassigned; iconv reports an error there and
    // they are passed over.
    for (int row = 0xB0; row <= 0xF7; ++row) {
        for (int column = 0xA1; column <= 0xFE; ++column) {
            char source[] { static_cast<char>(row), static_cast<char>(column) };
            char32_t character = 0;
            // iconv moves the pointers and counts down the lengths, so they are set anew for each
            // character. It writes little-endian bytes straight into the number, which fits a
            // little-endian machine.
            char *from = source, *to = reinterpret_cast<char*>(&character);
            size_t fromLeft = sizeof source, toLeft = sizeof character;
            if (iconv(converter, &from, &fromLeft, &to, &toLeft) == 0 && !toLeft)
                characters += character;
        }
    }
    iconv_close(converter);
    return characters;
}
