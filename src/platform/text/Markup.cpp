/*
 * Turns text with simple tags into plain text and a list of spans that say how it looks, and
 * offers escaping and counting on top. Reader goes through the source once: readTag() parses a
 * tag, apply() changes the stacks and counters of open tags, and append() turns their state into a
 * span when the next character is written. A "<" or "&" that begins nothing readable is shown as
 * it stands. The break after a paragraph is owed until something follows.
 */
#include "platform/text/Markup.h"

#include "platform/value/TextUnits.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace {

constexpr size_t kMaxSource = 256 * 1024; // Bytes; a longer text is cut.
constexpr float kMaxSizePixels = 1000;

bool isBlank(char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; }
char upper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; }
bool isLetter(char c) { return upper(c) >= 'A' && upper(c) <= 'Z'; }
bool isNameCharacter(char c)
{
    return isLetter(c) || (c >= '0' && c <= '9') || c == '-' || c == '_' || c == ':';
}

// Just the first text is folded, so the second must be given in capitals.
bool isSame(std::string_view text, std::string_view upperCase)
{
    if (text.size() != upperCase.size())
        return false;
    for (size_t i = 0; i < text.size(); ++i) {
        if (upper(text[i]) != upperCase[i])
            return false;
    }
    return true;
}

struct Entity {
    std::string_view text;
    char character;
};
constexpr Entity kEntities[] = {
    { "&lt;", '<' },
    { "&gt;", '>' },
    { "&amp;", '&' },
    { "&quot;", '"' },
    { "&apos;", '\'' },
};

// The entity at the position, or null.
const Entity* entityAt(std::string_view source, size_t position)
{
    // Near the end substr() gives a shorter piece, so an entity that is cut off does not match.
    for (const Entity& entity : kEntities) {
        if (source.substr(position, entity.text.size()) == entity.text)
            return &entity;
    }
    return nullptr;
}

// One pass, so a result is not decoded again: "&amp;lt;" becomes "&lt;" and not "<".
std::string withoutEntities(std::string_view source)
{
    std::string result;
    for (size_t i = 0; i < source.size();) {
        const Entity* entity = source[i] == '&' ? entityAt(source, i) : nullptr;
        result += entity ? entity->character : source[i];
        i += entity ? entity->text.size() : 1;
    }
    return result;
}

struct Attribute {
    std::string_view name, value;
};

// Name and values are views into the source, which must outlive the tag. Entities in them are
// still encoded.
struct Tag {
    std::string_view name;
    std::vector<Attribute> attributes;
    size_t end = 0; // Behind its ">".
    bool isClosing = false;

    // The first of several attributes with one name wins. A missing one looks the same as an empty
    // one.
    std::string_view operator[](std::string_view upperCaseName) const
    {
        for (const Attribute& attribute : attributes) {
            if (isSame(attribute.name, upperCaseName))
                return attribute.value;
        }
        return {};
    }
};

// Reads the tag that begins at the "<" of the position; false when there is none.
bool readTag(std::string_view source, size_t position, Tag& tag)
{
    size_t i = position + 1;
    // Behind the end this gives a character that is neither blank nor part of a name, so the loops
    // stop there without checks of their own.
    const auto at = [&source](size_t index) { return index < source.size() ? source[index] : '\0'; };
    const auto skipBlanks = [&] {
        while (isBlank(at(i)))
            ++i;
    };

    // read() uses one Tag for all its calls, so the old attributes must go. After false the tag
    // may be half filled.
    tag.attributes.clear();
    tag.isClosing = at(i) == '/';
    if (tag.isClosing)
        ++i;
    if (!isLetter(at(i)))
        return false;
    size_t begin = i;
    while (isNameCharacter(at(i)))
        ++i;
    tag.name = source.substr(begin, i - begin);
    // A name must end at a blank, "/" or ">", so "<b+c>" stays text.
    if (!isBlank(at(i)) && at(i) != '/' && at(i) != '>')
        return false;

    for (;;) {
        skipBlanks();
        // The tag was not closed, so its "<" is shown: "<b <u>x" gives "<b x" with the x
        // underlined.
        if (i >= source.size() || source[i] == '<')
            return false;
        if (source[i] == '>') {
            tag.end = i + 1;
            return true;
        }
        // Steps over stray characters, among them the slash of "<br/>".
        if (!isNameCharacter(source[i])) {
            ++i;
            continue;
        }
        begin = i;
        while (isNameCharacter(at(i)))
            ++i;
        Attribute attribute { source.substr(begin, i - begin), {} };
        skipBlanks();
        if (at(i) == '=') {
            ++i;
            skipBlanks();
            begin = i;
            if (at(i) == '\'' || at(i) == '"') {
                // A quote that is still open at the next "<" was forgotten: the value then ends with the tag.
                const size_t end = source.find_first_of(source[i] == '"' ? "\"<" : "'<", ++begin);
                // `begin` already lies behind the opening quote. For "#ff0000> with no closing
                // quote, control falls to the loop below, which ends the value at the ">" and
                // gives #ff0000.
                if (end != std::string_view::npos && source[end] != '<') {
                    attribute.value = source.substr(begin, end - begin);
                    i = end + 1;
                    tag.attributes.push_back(attribute);
                    continue;
                }
                ++i;
            }
            while (i < source.size() && source[i] != '>' && source[i] != '<' && !isBlank(source[i]))
                ++i;
            attribute.value = source.substr(begin, i - begin);
        }
        tag.attributes.push_back(attribute);
    }
}

// -1 when it is no colour.
int32_t readColor(std::string_view text)
{
    if (text.starts_with('#'))
        text.remove_prefix(1);
    uint32_t color = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), color, 16);
    // The text must be used up and have at most six digits. "F80" is the number 0x000F80, not a
    // short form of three pairs; an empty text fails.
    const bool isColor
        = result.ec == std::errc() && result.ptr == text.data() + text.size() && text.size() <= 6;
    return isColor ? static_cast<int32_t>(color) : -1;
}

// 0 when it is no size.
float readSize(std::string_view text)
{
    float size = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), size);
    // What follows the number is ignored, so "12px" gives 12. Sizes below 1 count as none, larger
    // ones are capped.
    return result.ec == std::errc() && size >= 1 ? std::min(size, kMaxSizePixels) : 0;
}

MarkupSpan::Align readAlign(std::string_view text)
{
    return isSame(text, "LEFT")  ? MarkupSpan::Align::Left
        : isSame(text, "CENTER") ? MarkupSpan::Align::Center
        : isSame(text, "RIGHT")  ? MarkupSpan::Align::Right
                                 : MarkupSpan::Align::Inherit;
}

class Reader {
public:
    explicit Reader(std::string_view source)
        : m_source(source.substr(0, kMaxSource))
    {
    }

    // For one call per Reader, as the result is moved out.
    Markup read()
    {
        m_result.text.reserve(m_source.size());
        // append() looks at the last span, so there must be one from the start. It also gives text
        // without tags its default look.
        m_result.spans.emplace_back();
        Tag tag;
        for (size_t i = 0; i < m_source.size();) {
            const char c = m_source[i];
            if (c == '<' && readTag(m_source, i, tag)) {
                apply(tag);
                i = tag.end;
            } else if (const Entity* entity = c == '&' ? entityAt(m_source, i) : nullptr) {
                show(entity->character);
                i += entity->text.size();
            } else {
                // "\r\n" is one break.
                if (c != '\r')
                    show(c);
                else if (m_source.substr(i + 1, 1) != "\n")
                    show('\n');
                ++i;
            }
        }
        return std::move(m_result);
    }

private:
    // A line break in the source settles the owed one: "<p>a</p>" followed by a newline and "b"
    // gives one break, not two.
    void show(char c)
    {
        if (std::exchange(m_owesBreak, false) && c != '\n')
            append('\n');
        append(c);
    }

    void append(char c)
    {
        // Spans begin here and not at the tags, so tags with no text between them leave none
        // behind.
        if (m_isLooksStale) {
            m_isLooksStale = false;
            // The font stack supplies colour and size; the other fields come from their own stacks
            // and counters.
            MarkupSpan span = m_fonts.empty() ? MarkupSpan() : m_fonts.back();
            span.begin = m_result.text.size();
            span.align = m_aligns.empty() ? MarkupSpan::Align::Inherit : m_aligns.back();
            span.link = m_links.empty() ? -1 : m_links.back();
            span.isBold = m_bold > 0;
            span.isUnderlined = m_underlined > 0;
            // Just the span that read() put in first can begin at the same place, as in "<b>x".
            // Replacing it keeps the beginnings strictly rising.
            if (m_result.spans.back().begin == span.begin)
                m_result.spans.back() = span;
            else
                m_result.spans.push_back(span);
        }
        m_result.text += c;
    }

    // Every kind of tag has its own state, so wrong nesting does no harm: in "<b><u>x</b>y</u>"
    // the y is still underlined. Surplus closing tags are ignored, unknown tags vanish from the
    // text, and "</br>" breaks like "<br>".
    void apply(const Tag& tag)
    {
        m_isLooksStale = true;
        if (isSame(tag.name, "FONT"))
            tag.isClosing ? pop(m_fonts) : openFont(tag);
        else if (isSame(tag.name, "P"))
            tag.isClosing ? closeParagraph() : openParagraph(tag);
        else if (isSame(tag.name, "A"))
            tag.isClosing ? pop(m_links) : openLink(tag);
        else if (isSame(tag.name, "B"))
            m_bold = std::max(0, m_bold + (tag.isClosing ? -1 : 1));
        else if (isSame(tag.name, "U"))
            m_underlined = std::max(0, m_underlined + (tag.isClosing ? -1 : 1));
        else if (isSame(tag.name, "BR"))
            breakLine();
    }

    template <class T> static void pop(std::vector<T>& list)
    {
        if (!list.empty())
            list.pop_back();
    }

    // Pushes a full copy of the enclosing look with its changes, even when there are none, so that
    // a closing tag takes off just its own entry.
    void openFont(const Tag& tag)
    {
        MarkupSpan font = m_fonts.empty() ? MarkupSpan() : m_fonts.back();
        if (const int32_t color = readColor(tag["COLOR"]); color >= 0)
            font.color = color;
        if (const float size = readSize(tag["SIZE"]); size > 0)
            font.sizePixels = size;
        m_fonts.push_back(font);
    }

    void openLink(const Tag& tag)
    {
        // The number is taken before the link is added. Links stay listed after they close, since
        // spans refer to them by index.
        m_links.push_back(static_cast<int>(m_result.links.size()));
        m_result.links.push_back(withoutEntities(tag["HREF"]));
    }

    void openParagraph(const Tag& tag)
    {
        // No break at the start of the text or of a line. An owed break is written regardless, so
        // an empty paragraph before this one leaves an empty line.
        const bool isInLine = !m_result.text.empty() && m_result.text.back() != '\n';
        if (std::exchange(m_owesBreak, false) || isInLine)
            append('\n');
        const auto align = readAlign(tag["ALIGN"]);
        const bool inherits = align == MarkupSpan::Align::Inherit && !m_aligns.empty();
        m_aligns.push_back(inherits ? m_aligns.back() : align);
        // Writing the break may have cleared the mark with the old alignment still in force; the
        // new alignment needs it again.
        m_isLooksStale = true;
    }

    // What follows begins a line of its own; at the end of the text there is none.
    void closeParagraph()
    {
        // A closing tag without an open paragraph owes no break.
        if (m_aligns.empty())
            return;
        m_aligns.pop_back();
        m_owesBreak = true;
    }

    // Unlike a newline in the source, this does not settle the owed break but adds to it:
    // "<p>a</p><br>b" has an empty line between a and b.
    void breakLine()
    {
        if (std::exchange(m_owesBreak, false))
            append('\n');
        append('\n');
    }

    std::string_view m_source;
    Markup m_result;
    std::vector<MarkupSpan> m_fonts; // Each with what it inherits.
    std::vector<MarkupSpan::Align> m_aligns;
    std::vector<int> m_links;
    int m_bold = 0, m_underlined = 0;
    bool m_owesBreak = false;
    bool m_isLooksStale = false;
};

}

Markup readMarkup(std::string_view source) { return Reader(source).read(); }

// Text escaped so comes back from readMarkup() as plain characters, though "\r" is still read as a
// line break.
std::string escapeMarkup(std::string_view text)
{
    std::string result;
    result.reserve(text.size());
    for (const char c : text) {
        std::string_view replacement(&c, 1);
        // Compares with the original character, so the "&" of a replacement is not escaped again.
        for (const Entity& entity : kEntities) {
            if (entity.character == c)
                replacement = entity.text;
        }
        result += replacement;
    }
    return result;
}

// Tags do not count and an entity counts as its character. Line breaks are taken off, whether they
// came from tags or from the source.
int shownCharacters(std::string_view source)
{
    const std::string text = readMarkup(source).text;
    return textUnits(text) - static_cast<int>(std::count(text.begin(), text.end(), '\n'));
}
