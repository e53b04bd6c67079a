/*
 * Turns a string and a style into placed glyphs, lines and bounds. build() runs three steps that
 * rest on each other: addGlyphs() shapes the characters and notes where a line may break,
 * breakLines() cuts them into lines and counts x from each line's start, and place() stacks the
 * lines and shifts x by the alignment. Glyph offsets are bytes of the shown text, which is how
 * lines are matched to markup spans. The measuring functions at the end run the same steps on a
 * layout of their own.
 */
#include "platform/text/TextLayout.h"

#include "platform/display/Stage.h"
#include "platform/text/FontFace.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr size_t kMaxText = 128 * 1024; // Bytes shown; the rest is cut.
constexpr int kMaxWord = 32; // Characters shaped together.
constexpr double kLinePitch = 1.2; // In parts of the size.
// From the top of a line to its baseline; Chinese characters and capitals then stand in the middle of the
// line.
constexpr float kBaseline = 0.98f;

struct Range {
    char32_t first, last;
};

bool isIn(std::span<const Range> ranges, char32_t character)
{
    return std::any_of(ranges.begin(), ranges.end(),
        [character](const Range& range) { return character >= range.first && character <= range.last; });
}

// Characters that show nothing, and marks that turn the direction of the text around them.
bool isHidden(char32_t c)
{
    constexpr Range kHidden[] = { { 0, 0x1F }, { 0x7F, 0x9F }, { 0x200B, 0x200F }, { 0x2028, 0x202E },
        { 0x2060, 0x206F }, { 0xFE00, 0xFE0F }, { 0xFEFF, 0xFEFF } };
    return (c < 0x20 || c >= 0x7F) && isIn(kHidden, c);
}

bool isBlank(char32_t c) { return c == ' ' || c == 0xA0 || c == 0x3000 || (c >= 0x2000 && c <= 0x200A); }

// Written without blanks: lines may break on either side.
bool isWide(char32_t c)
{
    constexpr Range kWide[]
        = { { 0x2014, 0x2015 }, { 0x2025, 0x2026 }, { 0x2E80, 0xA4CF }, { 0xAC00, 0xD7AF },
              { 0xF900, 0xFAFF }, { 0xFE30, 0xFE4F }, { 0xFF00, 0xFFEF }, { 0x1F000, 0x3FFFF } };
    return c >= 0x2014 && isIn(kWide, c);
}

// A wish rather than a ban: breakLines() gives it up when keeping it would cost a line or leave no
// other place.
bool mayStartLine(char32_t c)
{
    constexpr std::u32string_view kClosing
        = U"!%),.:;?]}°·’”…‰、。々〉》」』】〕〗〞ー！％），．：；？］｝～";
    return kClosing.find(c) == std::u32string_view::npos;
}

bool mayEndLine(char32_t c)
{
    constexpr std::u32string_view kOpening = U"([{‘“〈《「『【〔〖〝（［｛";
    return kOpening.find(c) == std::u32string_view::npos;
}

// "ab cd" may break only before c: the blank belongs to the line it ends, and two Latin letters do
// not part.
bool mayBreak(char32_t before, char32_t after)
{
    if (isBlank(after))
        return false; // It stays at the end of its line.
    return isBlank(before) || isWide(before) || isWide(after);
}

// Letters whose neighbours count: they are shaped as words. Digits stand alone, so that a changing number
// costs nothing.
bool isJoining(char32_t c)
{
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= 0xC0 && c < 0x2000 && !isBlank(c));
}

// The family's order is the order of preference. Without a match the first face is returned all
// the same; it may be null, which addSpan() handles.
FontFace* faceOf(const Fonts::Family& family, char32_t character)
{
    for (FontFace* face : family.faces) {
        if (face && face->has(character))
            return face;
    }
    return family.faces[0];
}

double inUnits(double pixels, double contentScale) { return pixels / std::max(contentScale, 0.01); }

HAlign alignOf(const MarkupSpan& span, HAlign fallback)
{
    switch (span.align) {
    case MarkupSpan::Align::Left:
        return HAlign::Left;
    case MarkupSpan::Align::Center:
        return HAlign::Center;
    case MarkupSpan::Align::Right:
        return HAlign::Right;
    case MarkupSpan::Align::Inherit:
        break;
    }
    return fallback;
}

}

HAlign horizontalAlign(std::string_view name)
{
    return name == "center" ? HAlign::Center : name == "right" ? HAlign::Right : HAlign::Left;
}

VAlign verticalAlign(std::string_view name) { return name == "center" ? VAlign::Center : VAlign::Top; }

double textContentScale()
{
    const Stage* stage = Stage::current();
    const double scale = stage ? stage->contentScale() : 1;
    // Zero, negative, infinite and NaN scales all become 1, so that callers can divide by the
    // result.
    return scale > 0 && std::isfinite(scale) ? scale : 1;
}

void TextLayout::clear()
{
    m_markup.text.clear();
    m_markup.spans.clear();
    m_markup.links.clear();
    m_glyphs.clear();
    m_lines.clear();
    m_bounds = {};
}

void TextLayout::build(std::string_view text, const TextStyle& style, const Options& options)
{
    clear();
    if (options.isMarkup) {
        m_markup = readMarkup(text);
        // Spans may now begin behind the cut; addSpan() finds no text for them and adds nothing.
        if (m_markup.text.size() > kMaxText)
            m_markup.text.resize(kMaxText);
    } else {
        m_markup.text = text.substr(0, kMaxText);
        // One span with nothing set, because place() reads the first span even when the text is
        // empty.
        m_markup.spans.emplace_back();
    }
    addGlyphs(style, options.contentScale);
    // Without wrapping only the breaks in the text end a line, while place() still aligns to the
    // real box.
    breakLines(options.wraps ? std::max(options.boxWidth, 0.0) : std::numeric_limits<double>::infinity());
    place(style, options.boxWidth);
}

void TextLayout::addGlyphs(const TextStyle& style, double contentScale)
{
    const Fonts::Family& family = Fonts::family(style.font);
    const std::string_view text = m_markup.text;
    m_glyphs.reserve(std::min(text.size(), text.size() / 2 + 16));
    // Handed on from span to span, so that a break is judged the same across a tag. Starting with
    // a newline keeps the first character from getting a break before it.
    char32_t before = '\n';
    for (size_t i = 0; i < m_markup.spans.size(); ++i) {
        const MarkupSpan& span = m_markup.spans[i];
        const size_t end = i + 1 < m_markup.spans.size() ? m_markup.spans[i + 1].begin : text.size();
        Glyph looks;
        // 32 device pixels at content scale 2 become 16 units; the style's size is in units
        // already.
        looks.size
            = static_cast<float>(span.sizePixels > 0 ? inUnits(span.sizePixels, contentScale) : style.size);
        looks.color = span.color >= 0 ? static_cast<uint32_t>(span.color) : style.color;
        looks.link = span.link;
        looks.isBold = style.isBold || span.isBold;
        looks.isUnderlined = style.isUnderlined || span.isUnderlined;
        // The text is cut at the span's end but not at its start, so that positions stay offsets
        // into the whole text.
        addSpan(text.substr(0, std::min(end, text.size())), span.begin, family, looks, style.kerning, before);
    }
}

void TextLayout::addSpan(std::string_view text, size_t position, const Fonts::Family& family, Glyph looks,
    double kerning, char32_t& before)
{
    const auto extra = static_cast<float>(kerning);
    while (position < text.size()) {
        looks.offset = static_cast<uint32_t>(position);
        char32_t character = nextCharacter(text, position);
        if (character == '\r') {
            if (position < text.size() && text[position] == '\n')
                continue;
            character = '\n';
        }
        if (character == '\n') {
            Glyph lineBreak = looks;
            lineBreak.isBreak = true;
            m_glyphs.push_back(lineBreak);
            before = character;
            continue;
        }
        if (character == '\t')
            character = ' ';
        // Has to follow the tests above, because breaks and tabs lie in the hidden ranges too.
        // `before` is left alone, so hidden characters have no part in line breaking.
        if (isHidden(character))
            continue;

        Glyph glyph = looks;
        glyph.isBlank = isBlank(character);
        glyph.mayBreakBefore = before != '\n' && mayBreak(before, character);
        glyph.isUglyBreak = !isBlank(before) && (!mayEndLine(before) || !mayStartLine(character));
        before = character;
        if (const auto* picture = family.bitmap ? family.bitmap->glyph(character) : nullptr) {
            glyph.bitmap = family.bitmap;
            glyph.glyph = character;
            // The step is for the bitmap's own size: 20 at a bitmap size of 40 becomes 12.5 at
            // size 25.
            glyph.advance = picture->step * glyph.size / static_cast<float>(family.bitmap->size()) + extra;
            m_glyphs.push_back(glyph);
            continue;
        }
        glyph.face = faceOf(family, character);
        if (!glyph.face) { // A machine without any font: keep the room.
            glyph.advance = glyph.size * (isWide(character) ? 1.0f : 0.5f) + extra;
            m_glyphs.push_back(glyph);
            continue;
        }
        if (!isJoining(character)) {
            add(glyph, glyph.face->shape(character), extra);
            continue;
        }
        const size_t begin = looks.offset;
        // Longer words are shaped in pieces of 32 characters, and mayBreak() allows no break
        // between these. A word also ends where a picture or another face takes over, since a
        // single face shapes it.
        for (int length = 1; length < kMaxWord && position < text.size(); ++length) {
            size_t next = position;
            const char32_t following = nextCharacter(text, next);
            if (!isJoining(following) || (family.bitmap && family.bitmap->glyph(following))
                || faceOf(family, following) != glyph.face)
                break;
            position = next;
            before = following;
        }
        for (const FontFace::ShapedGlyph& shaped :
            glyph.face->shapeWord(text.substr(begin, position - begin))) {
            const auto offset = static_cast<uint32_t>(begin) + shaped.offset;
            // Compares with the offset of the glyph before, so it must come ahead of the line that
            // overwrites it.
            glyph.isJoined = offset == glyph.offset && offset != begin;
            glyph.offset = offset;
            add(glyph, shaped, extra);
            glyph.mayBreakBefore = false;
        }
    }
}

template <class Shaped> void TextLayout::add(Glyph& glyph, const Shaped& shaped, float extra)
{
    glyph.glyph = shaped.glyph;
    glyph.advance = shaped.advance * glyph.size + extra;
    glyph.dx = shaped.dx * glyph.size;
    glyph.dy = shaped.dy * glyph.size;
    m_glyphs.push_back(glyph);
}

// No line begins with a comma or ends with an opening bracket, unless that would cost a further line: boxes
// are made for as many lines as their characters fill.
void TextLayout::breakLines(double wrapWidth)
{
    // With room for three, 一二三，四 gives 一二 / 三，四 here and 一二三 / ，四 without the rule: two lines
    // either way, so the careful pass runs again. With 五 added it is three lines against two, and
    // the plain result stays.
    if (!breakLines(wrapWidth, true))
        return;
    const size_t count = m_lines.size();
    breakLines(wrapWidth, false);
    if (m_lines.size() == count)
        breakLines(wrapWidth, true);
}

bool TextLayout::breakLines(double wrapWidth, bool avoidsUglyBreaks)
{
    m_lines.clear();
    bool hasAvoided = false;
    const double limit = wrapWidth * (1 + 1e-6) + 1e-3; // A box of three characters holds three.
    const auto count = static_cast<uint32_t>(m_glyphs.size());
    uint32_t begin = 0, lastBreak = 0; // lastBreak: where the next line may begin, if behind `begin`.
    double x = 0, inked = 0; // inked: without the blanks at the end.
    double inkedAtBreak = 0;
    const auto endLine = [&](uint32_t end, double width) {
        m_lines.push_back({ .begin = begin, .end = end, .width = static_cast<float>(width) });
        begin = lastBreak = end;
        x = inked = 0;
    };
    for (uint32_t i = 0; i < count; ++i) {
        Glyph& glyph = m_glyphs[i];
        if (glyph.isBreak) {
            glyph.x = static_cast<float>(x);
            // Blanks before a hard break count as far as the box reaches: ink up to 20, blanks up
            // to 30 and a box of 25 give 25. A wrapped line counts its ink only.
            endLine(i + 1, std::max(inked, std::min(x, wrapWidth)));
            continue;
        }
        if (glyph.mayBreakBefore && i > begin && !(avoidsUglyBreaks && glyph.isUglyBreak)) {
            lastBreak = i;
            inkedAtBreak = inked;
        }
        // Blanks may hang over the edge and do not wrap. `i > begin` leaves at least one glyph on
        // a line; without it a glyph wider than the box would be retried forever.
        if (!glyph.isBlank && !glyph.isJoined && x + glyph.advance > limit && i > begin) {
            // Back to the last place for a break; a word that fills the line alone is cut here.
            const uint32_t end = lastBreak > begin ? lastBreak : i;
            hasAvoided = hasAvoided || (glyph.mayBreakBefore && end != i);
            endLine(end, end == i ? inked : inkedAtBreak);
            // The loop adds one and so resumes at the new line's first glyph; glyphs carried over
            // get their x anew.
            i = end - 1;
            continue;
        }
        glyph.x = static_cast<float>(x);
        x += glyph.advance;
        if (!glyph.isBlank)
            inked = x;
    }
    // Runs even when no glyph is left, so there is at least one line, and one behind a final
    // break, where a caret can stand.
    endLine(count, std::max(inked, std::min(x, wrapWidth)));
    return hasAvoided;
}

void TextLayout::place(const TextStyle& style, double boxWidth)
{
    float top = 0;
    double left = std::numeric_limits<double>::infinity(), right = -left;
    size_t span = 0;
    for (Line& line : m_lines) {
        float size = 0;
        for (uint32_t i = line.begin; i < line.end; ++i)
            size = std::max(size, m_glyphs[i].size);
        if (line.begin == line.end) // Behind a last break, or no text at all.
            size = m_glyphs.empty() ? static_cast<float>(style.size) : m_glyphs.back().size;
        line.top = top;
        // Size 25 gives a height of 30 and a baseline at 24.5; with a leading of 5 the next line
        // starts at 35.
        line.height = static_cast<float>(size * kLinePitch);
        line.baseline = top + size * kBaseline;
        top += line.height + static_cast<float>(style.leading);

        const size_t offset
            = line.begin < m_glyphs.size() ? m_glyphs[line.begin].offset : m_markup.text.size();
        // Lines come in the order of the text, so the search goes on from the last line's span.
        // The span at a line's start aligns all of it.
        while (span + 1 < m_markup.spans.size() && m_markup.spans[span + 1].begin <= offset)
            ++span;
        const HAlign align = alignOf(m_markup.spans[span], style.align);
        // Negative when the line is wider than the box: 120 in a box of 100 starts at -10 if
        // centred, at -20 if right.
        const double room = boxWidth - line.width;
        line.x = static_cast<float>(align == HAlign::Left ? 0 : align == HAlign::Center ? room / 2 : room);
        // Adds to the x that breakLines() set, so place() may run only once after it.
        for (uint32_t i = line.begin; i < line.end; ++i)
            m_glyphs[i].x += line.x;
        left = std::min(left, static_cast<double>(line.x));
        right = std::max(right, static_cast<double>(line.x) + line.width);
    }
    // Leading behind the last line is not counted, and an empty text has no height although its
    // line has one.
    const double height = m_glyphs.empty() ? 0 : m_lines.back().top + m_lines.back().height;
    m_bounds = { left, 0, right - left, height };
}

namespace {

TextSize measure(std::string_view text, const TextStyle& style, double wrapWidth, bool isMarkup)
{
    // Shared by all calls, so two of them must not run at the same time.
    static TextLayout& layout = *new TextLayout; // Keeps its room.
    TextStyle left = style;
    left.align = HAlign::Left;
    layout.build(text, left,
        { .boxWidth = wrapWidth,
            .wraps = wrapWidth > 0,
            .isMarkup = isMarkup,
            .contentScale = textContentScale() });
    double width = 0;
    for (const TextLayout::Line& line : layout.lines())
        width = std::max<double>(width, line.width);
    return { width, layout.bounds().height };
}

}

TextSize measureText(std::string_view text, const TextStyle& style, double wrapWidth)
{
    return measure(text, style, wrapWidth, false);
}

TextSize measureMarkup(std::string_view source, const TextStyle& style, double wrapWidth)
{
    return measure(source, style, wrapWidth, true);
}
