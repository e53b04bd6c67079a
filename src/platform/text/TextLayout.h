#pragma once

#include "platform/display/Geometry.h"
#include "platform/text/Fonts.h"
#include "platform/text/Markup.h"

enum class HAlign : uint8_t { Left, Center, Right };
enum class VAlign : uint8_t { Top, Center };
HAlign horizontalAlign(std::string_view name); // "left", "center", "right"; others give left.
VAlign verticalAlign(std::string_view name); // "top", "center"; others give top.

struct TextStyle {
    String font { kAppFont };
    double size = 25;
    uint32_t color = 0x030205;
    double leading = 0;
    double kerning = 0;
    HAlign align = HAlign::Left;
    bool isBold = false;
    bool isUnderlined = false;
};

// Lines of placed glyphs. Lines stand 1.2 x size apart whatever the font; y is 0 at the top of the first
// line.
class TextLayout {
public:
    struct Glyph {
        FontFace* face = nullptr; // Null: from the bitmap font.
        const BitmapFont* bitmap = nullptr;
        uint32_t glyph = 0; // In a bitmap font the character.
        float size = 0;
        float x = 0; // Of the pen.
        float advance = 0;
        float dx = 0, dy = 0; // Of the glyph from the pen, y down.
        uint32_t offset = 0; // In bytes of the shown text.
        uint32_t color = 0;
        int link = -1;
        bool isBold : 1 = false;
        bool isUnderlined : 1 = false;
        bool isBlank : 1 = false;
        bool isBreak : 1 = false; // A line break of the text.
        bool mayBreakBefore : 1 = false;
        bool isUglyBreak : 1 = false; // It is a comma, say, or stands behind an opening bracket.
        bool isJoined : 1 = false; // Belongs to the character before it.
    };
    struct Line {
        uint32_t begin = 0, end = 0; // Glyphs.
        float x = 0, width = 0;
        float top = 0, height = 0, baseline = 0;
    };

    // boxWidth aligns the lines; they wrap there too when asked. contentScale: device pixels of a unit, for
    // markup sizes.
    struct Options {
        double boxWidth = 0;
        bool wraps = true;
        bool isMarkup = false;
        double contentScale = 1;
    };
    void build(std::string_view text, const TextStyle& style, const Options& options);
    void clear();

    const std::vector<Glyph>& glyphs() const { return m_glyphs; }
    const std::vector<Line>& lines() const { return m_lines; }
    const String& text() const { return m_markup.text; }
    const std::vector<std::string>& links() const { return m_markup.links; }
    Rect bounds() const { return m_bounds; } // Around the widest line and all lines' heights.

private:
    void addGlyphs(const TextStyle& style, double contentScale);
    // From the position to the end of the text given.
    void addSpan(std::string_view text, size_t position, const Fonts::Family& family, Glyph looks,
        double kerning, char32_t& before);
    template <class Shaped> void add(Glyph& glyph, const Shaped& shaped, float extra);
    void breakLines(double wrapWidth);
    // Answers whether avoiding an ugly break has made a line shorter.
    bool breakLines(double wrapWidth, bool avoidsUglyBreaks);
    void place(const TextStyle& style, double boxWidth);

    Markup m_markup;
    std::vector<Glyph> m_glyphs;
    std::vector<Line> m_lines;
    Rect m_bounds;
};

// Measuring without a node; a wrap width of 0 does not wrap.
struct TextSize {
    double width = 0, height = 0;
};
TextSize measureText(std::string_view text, const TextStyle& style, double wrapWidth = 0);
TextSize measureMarkup(std::string_view source, const TextStyle& style, double wrapWidth = 0);

// Device pixels of a design unit of the present display tree; 1 without one.
double textContentScale();
