/*
 * Keeps a text as UTF-16 units with a caret and an anchor, taking and giving UTF-8. The selection
 * is what lies between the two; where they are equal there is none. Positions given to select()
 * and eraseTo() pass through held(), so neither end can stand inside a surrogate pair. insert()
 * and erase() work on the selection and leave caret and anchor together.
 */
#include "platform/native/TextEdit.h"

namespace {

std::u16string toUnits(std::string_view utf8)
{
    std::u16string units;
    for (size_t position = 0; position < utf8.size();) {
        const char32_t character = nextCharacter(utf8, position);
        if (character > 0xFFFF) {
            // 0xD7C0 is 0xD800 - (0x10000 >> 10). U+1F600 gives 0xD7C0 + 0x7D = 0xD83D, then
            // 0xDC00 | 0x200 = 0xDE00.
            units += static_cast<char16_t>(0xD7C0 + (character >> 10));
            units += static_cast<char16_t>(0xDC00 | (character & 0x3FF));
        } else {
            units += static_cast<char16_t>(character);
        }
    }
    return units;
}

bool isSecondHalf(char16_t unit) { return (unit & 0xFC00) == 0xDC00; }

String toUtf8(std::u16string_view units)
{
    String utf8;
    for (size_t index = 0; index < units.size(); ++index) {
        char32_t character = units[index];
        if ((character & 0xFC00) == 0xD800 && index + 1 < units.size() && isSecondHalf(units[index + 1]))
            character = 0x10000 + ((character & 0x3FF) << 10) + (units[++index] & 0x3FF);
        appendCharacter(utf8, character);
    }
    return utf8;
}

enum class Kind { Blank, Letter, Sign };

// Both halves of a surrogate pair count as Letter, so a run of one kind can't end inside a pair.
Kind kindOf(char16_t unit)
{
    if (unit == ' ' || unit == '\n' || unit == 0x3000)
        return Kind::Blank;
    const bool isSign = unit < 0x80 ? !std::isalnum(unit) && unit != '_'
                                    : (unit >= 0x2010 && unit < 0x2070) || (unit > 0x3000 && unit < 0x3020)
            || (unit > 0xFF00 && unit < 0xFF10);
    return isSign ? Kind::Sign : Kind::Letter;
}

}

AllowedCharacters::AllowedCharacters(std::string_view pattern)
    : m_allowsAll(pattern.empty())
{
    const std::u32string characters = toCharacters(pattern);
    for (size_t index = 0; index < characters.size(); ++index) {
        const char32_t first = characters[index];
        // A backward range such as "z-a" falls apart into z, - and a. A pattern of separators
        // alone leaves no ranges and so refuses everything.
        if (index + 2 < characters.size() && characters[index + 1] == '-' && first <= characters[index + 2]) {
            m_ranges.emplace_back(first, characters[index + 2]);
            index += 2;
        } else if (first != '[' && first != ']' && first != '|') {
            m_ranges.emplace_back(first, first);
        }
    }
}

bool AllowedCharacters::allows(char32_t character) const
{
    return m_allowsAll || std::any_of(m_ranges.begin(), m_ranges.end(), [character](const auto& range) {
        return character >= range.first && character <= range.second;
    });
}

String TextEdit::text() const { return toUtf8(m_text); }

void TextEdit::setText(std::string_view text)
{
    m_text = toUnits(text);
    m_caret = m_anchor = length();
}

String TextEdit::selectedText() const
{
    return toUtf8(std::u16string_view(m_text).substr(selectionBegin(), selectionEnd() - selectionBegin()));
}

int TextEdit::held(int position) const
{
    position = std::clamp(position, 0, length());
    return position > 0 && position < length() && isSecondHalf(m_text[position]) ? position - 1 : position;
}

void TextEdit::select(int from, int to)
{
    m_anchor = held(from);
    m_caret = held(to);
}

void TextEdit::selectWordAt(int position)
{
    if (m_text.empty())
        return;
    // At the text's end the last unit decides, as there is none behind the caret.
    int begin = std::min(held(position), length() - 1), end = begin;
    const Kind kind = kindOf(m_text[begin]);
    while (begin > 0 && kindOf(m_text[begin - 1]) == kind)
        --begin;
    while (end < length() && kindOf(m_text[end]) == kind)
        ++end;
    select(begin, end);
}

int TextEdit::before(int position, Step step) const
{
    if (step == Step::Character)
        return held(position - 1);
    // Blanks go first, then one run of a kind: in "ab, cd" position 6 leads to 4, and 4 to 2.
    while (position > 0 && kindOf(m_text[position - 1]) == Kind::Blank)
        --position;
    for (const int end = position; position > 0 && kindOf(m_text[position - 1]) == kindOf(m_text[end - 1]);)
        --position;
    return position;
}

int TextEdit::behind(int position, Step step) const
{
    // held() would round a position inside a pair back to where it started, and the caret would be
    // stuck.
    if (step == Step::Character)
        return position + 1 < length() && isSecondHalf(m_text[position + 1]) ? position + 2
                                                                             : held(position + 1);
    for (const int begin = position;
         position < length() && kindOf(m_text[position]) == kindOf(m_text[begin]);)
        ++position;
    while (position < length() && kindOf(m_text[position]) == Kind::Blank)
        ++position;
    return position;
}

bool TextEdit::insert(std::string_view text)
{
    std::u16string fitting;
    const int selected = selectionEnd() - selectionBegin();
    // With a limit of 5, 4 units and 2 of them selected, room is 3. It is negative when setText()
    // has gone beyond the limit, hence the signed comparison below.
    const int room = m_maxLength > 0 ? m_maxLength - (length() - selected) : std::numeric_limits<int>::max();
    for (size_t position = 0; position < text.size();) {
        const char32_t character = nextCharacter(text, position);
        const bool isControl = character < 0x20 || (character >= 0x7F && character < 0xA0);
        // A line break depends on m_takesLines alone, not on the pattern. "\r\n" comes in as "\n",
        // since "\r" is a control character.
        if (character == '\n' ? !m_takesLines : isControl || !m_allowed.allows(character))
            continue;
        String one;
        appendCharacter(one, character);
        const std::u16string units = toUnits(one);
        if (static_cast<int>(fitting.size() + units.size()) > room)
            break;
        fitting += units;
    }
    if (fitting.empty()) // A refused key leaves the selection alone.
        return false;
    const int begin = selectionBegin();
    m_text.replace(begin, selected, fitting);
    m_caret = m_anchor = begin + static_cast<int>(fitting.size());
    return true;
}

bool TextEdit::erase()
{
    const int begin = selectionBegin(), end = selectionEnd();
    m_text.erase(begin, end - begin);
    m_caret = m_anchor = begin;
    return begin != end;
}

bool TextEdit::eraseTo(int position)
{
    // Moving the anchor makes the stretch up to `position` the selection. At the text's edge it is
    // empty, and erase() answers false.
    if (!hasSelection())
        m_anchor = held(position);
    return erase();
}
