/*
 * Turns the lenient text of a box into strict JSON and a separate key. The steps build on each
 * other: blanks go first, so that a closing comma stands right before its bracket, and hexadecimal
 * numbers are converted last.
 */
#include "game/view/layer/effect/EffectTest.h"

namespace {

constexpr std::string_view kBlanks = " \t\n\r\f\v";
constexpr std::string_view kHexDigits = "0123456789abcdefABCDEF";

bool isMarkup(const String& text) { return text.find('>', text.find('<')) != String::npos; }

// Without comments and blanks, within quotes too, and with double quotes only.
String bare(const String& text)
{
    String result;
    bool isComment = false;
    for (const char c : text) {
        // A '#' starts a comment that lasts to the end of the line, so {'a': 1} # x becomes
        // {"a":1}.
        isComment = c == '#' || (isComment && c != '\n' && c != '\r');
        if (!isComment && kBlanks.find(c) == String::npos)
            result += c == '\'' ? '"' : c;
    }
    return result;
}

String withoutClosingCommas(const String& text)
{
    String result;
    // {"a":[1,2,],} becomes {"a":[1,2]}. A comma at the very end of the text stays for formateStr.
    for (size_t at = 0; at < text.size(); ++at)
        if (text[at] != ',' || (text[at + 1] != '}' && text[at + 1] != ']'))
            result += text[at];
    return result;
}

String withDecimals(String text)
{
    for (size_t at = 0; at + 2 < text.size();) {
        const bool hasPrefix = text[at] == '0' && (text[at + 1] == 'x' || text[at + 1] == 'X');
        const size_t end = hasPrefix ? std::min(text.find_first_not_of(kHexDigits, at + 2), text.size()) : at;
        // A prefix without digits, or no prefix, is passed over.
        if (end <= at + 2) {
            ++at;
            continue;
        }
        const size_t digits = std::min<size_t>(end - at - 2, 8); // The last ones: 32 bits.
        // JSON has no hexadecimal numbers. 0xFF0000 becomes 16711680, and 0xFFFFFFFF becomes -1
        // because the result is signed.
        const auto number = static_cast<int32_t>(std::stoul(text.substr(end - digits, digits), nullptr, 16));
        text.replace(at, end - at, std::to_string(number));
    }
    return text;
}

size_t endOfQuoted(const String& text, size_t openingQuote)
{
    size_t at = openingQuote + 1;
    // A backslash skips the character after it, so an escaped quote does not end the text.
    while (at < text.size() && text[at] != '"')
        at += text[at] == '\\' ? 2 : 1;
    return std::min(at + 1, text.size());
}

// unicode("text","utf-8") becomes "text".
String unwrapped(String text)
{
    constexpr std::string_view kOpening = "unicode(\"";
    for (size_t at = text.find(kOpening); at != String::npos; at = text.find(kOpening, at + 1)) {
        const size_t quote = at + kOpening.size() - 1, end = endOfQuoted(text, quote);
        for (const std::string_view closing : { ",\"utf-8\")", ",'utf-8')" })
            if (std::string_view(text).substr(end).starts_with(closing)) {
                // The closing part goes first, as erasing the opening would shift its position.
                text.erase(end, closing.size()).erase(at, quote - at);
                break;
            }
    }
    return text;
}

}

EffectTest::Cleaned EffectTest::formateStr(String text)
{
    // Markup keeps its blanks, commas and '#', which belong to the text.
    if (!isMarkup(text))
        text = withDecimals(withoutClosingCommas(bare(text)));
    if (text.ends_with(',')) // Also after markup: the console writes one there itself.
        text.pop_back();
    const size_t keyEnd = text.starts_with('"') ? text.find("\":", 1) : String::npos;
    // "a":{"x":1} gives the key a and {"x":1}. A text that starts with a bracket, or with an empty
    // key, is returned whole and without a key.
    if (keyEnd == String::npos || keyEnd == 1)
        return { text, {} };
    return { unwrapped(text.substr(keyEnd + 2)), text.substr(1, keyEnd - 1) };
}
