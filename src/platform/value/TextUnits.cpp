/*
 * Decodes and encodes UTF-8 and measures it in UTF-16 units. The functions that measure, cut or
 * convert step through the text with nextCharacter(), which moves the position by at least one
 * byte even on bad input, so their loops end.
 */
#include "platform/value/TextUnits.h"

char32_t nextCharacter(std::string_view utf8, size_t& position)
{
    constexpr char32_t kBad = 0xFFFD;
    const auto byte = [&](size_t offset) -> unsigned {
        // Reads 0 past the end, which is no continuation byte, so a sequence cut short counts as
        // bad.
        return position + offset < utf8.size() ? static_cast<uint8_t>(utf8[position + offset]) : 0;
    };
    const unsigned first = byte(0);
    if (first < 0x80) {
        ++position;
        return first;
    }
    const int length = first >= 0xC2 && first < 0xE0 ? 2
        : first >= 0xE0 && first < 0xF0              ? 3
        : first >= 0xF0 && first < 0xF5              ? 4
                                                     : 0;
    char32_t character = length == 2 ? first & 0x1F : length == 3 ? first & 0x0F : first & 0x07;
    for (int offset = 1; offset < length; ++offset) {
        // Skips the first byte alone; the ones after it are read afresh and may begin a good
        // character.
        if ((byte(static_cast<size_t>(offset)) & 0xC0) != 0x80) {
            ++position;
            return kBad;
        }
        character = (character << 6) | (byte(static_cast<size_t>(offset)) & 0x3F);
    }
    const char32_t least[] = { 0, 0, 0x80, 0x800, 0x10000 };
    // Refuses stray lead bytes, forms longer than needed, surrogates and what lies beyond
    // U+10FFFF. E2 82 AC passes as U+20AC.
    if (!length || character < least[length] || character > 0x10FFFF
        || (character >= 0xD800 && character < 0xE000)) {
        ++position;
        return kBad;
    }
    position += static_cast<size_t>(length);
    return character;
}

void appendCharacter(String& utf8, char32_t character)
{
    if (character < 0x80) {
        utf8 += static_cast<char>(character);
        return;
    }
    // U+20AC has two following bytes: the lead is E0 | 2, then come 82 and AC.
    const int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    const unsigned lead[] = { 0, 0xC0, 0xE0, 0xF0 };
    utf8 += static_cast<char>(lead[following] | (character >> (6 * following)));
    for (int rest = following - 1; rest >= 0; --rest)
        utf8 += static_cast<char>(0x80 | ((character >> (6 * rest)) & 0x3F));
}

int textUnits(std::string_view utf8)
{
    int units = 0;
    for (size_t position = 0; position < utf8.size();)
        units += nextCharacter(utf8, position) > 0xFFFF ? 2 : 1;
    return units;
}

String cutUnits(std::string_view utf8, int from, int count)
{
    // In 64 bits, as the default count added to a start would overflow an int.
    const int64_t end = static_cast<int64_t>(std::max(from, 0)) + std::max(count, 0);
    int64_t unit = 0;
    String result;
    for (size_t position = 0; position < utf8.size() && unit < end;) {
        const size_t begin = position;
        const int width = nextCharacter(utf8, position) > 0xFFFF ? 2 : 1;
        // With one unit, a pair and a count of 2, the pair would end at 3 and is left out.
        if (unit >= from && unit + width <= end)
            result += utf8.substr(begin, position - begin);
        unit += width;
    }
    return result;
}

int findUnits(std::string_view utf8, std::string_view needle, int from)
{
    int unit = 0;
    size_t position = 0;
    // A start inside a pair moves on to the character behind it.
    while (position < utf8.size() && unit < from)
        unit += nextCharacter(utf8, position) > 0xFFFF ? 2 : 1;
    const size_t place = utf8.find(needle, position);
    return place == std::string_view::npos ? -1 : unit + textUnits(utf8.substr(position, place - position));
}

std::u32string toCharacters(std::string_view utf8)
{
    std::u32string characters;
    characters.reserve(utf8.size());
    for (size_t position = 0; position < utf8.size();)
        characters += nextCharacter(utf8, position);
    return characters;
}

String fromCharacters(std::u32string_view characters)
{
    String utf8;
    for (const char32_t character : characters)
        appendCharacter(utf8, character);
    return utf8;
}

String validUtf8(std::string_view bytes)
{
    String result;
    result.reserve(bytes.size());
    for (size_t position = 0; position < bytes.size();)
        appendCharacter(result, nextCharacter(bytes, position));
    return result;
}
