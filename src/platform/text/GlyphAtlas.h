#pragma once

#include "platform/display/Texture.h"

#include <unordered_map>

class BitmapFont;
class FontFace;
struct GlyphCoverage;

// A soft edge around a glyph, in pixels.
struct GlyphBlur {
    float x = 0, y = 0;
    float strength = 1;
    bool isHollow
        = false; // Nothing behind the glyph itself, so that it does not shine through a fading text.
    bool operator==(const GlyphBlur&) const = default;
};

// The glyphs drawn so far, and their outlines, on shared pages. What is drawn once stays; a number that
// changes draws nothing new.
class GlyphAtlas {
public:
    static GlyphAtlas& instance();

    // Where a glyph lies; its corner is `left` right of and `top` above the pen. Valid until the next call.
    struct Cell {
        const Texture* page
            = nullptr; // Null when there is nothing to draw. Whoever keeps it holds a reference.
        Rect region;
        float left = 0, top = 0;
    };
    const Cell& glyph(FontFace& face, uint32_t glyph, double pixels, bool isBold);
    const Cell& edge(FontFace& face, uint32_t glyph, double pixels, bool isBold, const GlyphBlur& blur);
    // Of a glyph of pictures, for one drawn `scale` times as large; the pen lies at its top left.
    const Cell& edge(const BitmapFont& font, char32_t character, double scale, const GlyphBlur& blur);

    size_t cellCount() const { return m_cells.size(); }

private:
    struct Key {
        uint32_t font = 0; // Fonts of pictures have the highest bit set.
        uint32_t glyph = 0;
        uint32_t size = 0; // In 64ths; the lowest bit tells bold.
        GlyphBlur blur;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        size_t operator()(const Key& key) const;
    };
    struct Shelf {
        int top, height, used;
    };
    struct Page {
        Ref<Texture> texture;
        std::vector<Shelf> shelves;
        int used = 0; // From the top.
    };

    const Cell& store(const Key& key, const GlyphCoverage& coverage);
    bool findRoom(int width, int height, Page*& page, int& x, int& y);
    static bool findRoom(Page& page, int width, int height, int& x, int& y);

    std::vector<Page> m_pages;
    std::unordered_map<Key, Cell, KeyHash> m_cells;
};
