#pragma once

#include "platform/value/Object.h"

#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_;
struct hb_blob_t;
struct hb_buffer_t;
struct hb_font_t;

// How much of a pixel a glyph covers, a byte each; the corner lies `left` right of and `top` above the pen.
struct GlyphCoverage {
    int width = 0, height = 0;
    int left = 0, top = 0;
    std::vector<uint8_t> values;
};

// One face of a font file: shapes words and draws glyphs.
class FontFace final : public Object {
public:
    // Null when the file holds no such face.
    static Ref<FontFace> fromBytes(std::vector<uint8_t> file, int index);
    static Ref<FontFace> fromFile(const String& path, int index);
    ~FontFace() override;

    uint32_t id() const { return m_id; }
    bool has(char32_t character);

    // Lengths in parts of the size.
    struct ShapedGlyph {
        uint32_t glyph;
        uint32_t offset; // In the word's bytes.
        float advance, dx, dy; // y down.
    };
    // A character that stands alone, and a word whose characters may join or move together. The word's glyphs
    // hold until the next call.
    ShapedGlyph shape(char32_t character);
    std::span<const ShapedGlyph> shapeWord(std::string_view word);

    // At a size in pixels; empty for blanks.
    GlyphCoverage draw(uint32_t glyph, double pixels, bool isBold);

private:
    FontFace(hb_blob_t* blob, FT_FaceRec_* face, int index);
    static Ref<FontFace> fromBlob(hb_blob_t* blob, int index);

    struct Hash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };

    uint32_t m_id;
    hb_blob_t* m_blob;
    FT_FaceRec_* m_face;
    hb_font_t* m_font;
    hb_buffer_t* m_buffer;
    float m_unitsPerEm;
    std::unordered_map<char32_t, ShapedGlyph> m_characters;
    std::unordered_map<String, std::vector<ShapedGlyph>, Hash, std::equal_to<>> m_words;
};
