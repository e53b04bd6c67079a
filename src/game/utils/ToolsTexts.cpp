/*
 * Looks up language texts, fills their placeholders and turns them into markup for text fields.
 * Placeholders come in three forms: @0 in replaceString, <0> in subReplaceColorArr and @name@ in
 * formatString. formatColor breaks the lines first and then turns brackets into colour tags, which
 * is why the wrapping code treats brackets as having no width. The remaining methods measure, pad,
 * search and print strings, and much of the work rests on split and replaceAll.
 */
#include "game/utils/Tools.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/TestOverrides.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Stage.h"
#include "platform/file/Assets.h"
#include "platform/value/TextUnits.h"

#include <charconv>

namespace {

constexpr std::string_view kBrackets = "()[]{}";

void replaceAll(String& text, std::string_view what, std::string_view by)
{
    // An empty search text matches at every position, and the loop below would not end.
    if (what.empty())
        return;
    // The search goes on behind the inserted text, so a replacement that contains the search text
    // is not replaced again.
    for (size_t at = text.find(what); at != String::npos; at = text.find(what, at + by.size()))
        text.replace(at, what.size(), by);
}

// Gives at least one piece, and one more piece than there are marks. The pieces are views into
// text, which has to outlive them. The mark must not be empty, or the loop would not advance.
std::vector<std::string_view> split(std::string_view text, std::string_view mark)
{
    std::vector<std::string_view> pieces;
    size_t start = 0;
    for (size_t end = text.find(mark); end != std::string_view::npos; end = text.find(mark, start)) {
        pieces.push_back(text.substr(start, end - start));
        start = end + mark.size();
    }
    pieces.push_back(text.substr(start));
    return pieces;
}

// Without leading zeros.
String colorCode(uint32_t color)
{
    // Eight digits hold any 32-bit number in hexadecimal. to_chars writes no closing zero, so the
    // string is built up to the returned end.
    char digits[8];
    return "#" + String(digits, std::to_chars(digits, digits + sizeof digits, color, 16).ptr);
}

String fontTag(uint32_t color) { return "<FONT COLOR='" + colorCode(color) + "'>"; }

// Sizes in markup count device pixels.
String sizedFontTag(uint32_t color, int size)
{
    // Without a stage the scale counts as 1. A size of 20 at a scale of 1.5 becomes 30.
    const auto stage = Stage::current();
    const int pixels = static_cast<int>(size * (stage ? stage->contentScale() : 1));
    return "<FONT COLOR='" + colorCode(color) + "' SIZE='" + std::to_string(pixels) + "'>";
}

constexpr std::string_view kFontEnd = "</FONT>";

// Measured in full-width characters: printable ASCII counts as half, and characters beyond the
// basic plane count as two.
double widthOf(char32_t character)
{
    if (character >= 32 && character <= 126)
        return 0.5;
    return character < 0x10000 ? 1 : 2;
}

bool isBracket(char32_t character)
{
    return character < 128 && kBrackets.find(char(character)) != kBrackets.npos;
}

String wrapAnywhere(const String& text, int limit)
{
    String wrapped;
    wrapped.reserve(text.size() + text.size() / 16);
    double width = 0;
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        const char32_t character = nextCharacter(text, at);
        // Brackets take no room because formatColor replaces them with tags. They are still copied
        // to the result.
        if (!isBracket(character)) {
            width += widthOf(character);
            // The break goes before the character that no longer fits, and this character opens
            // the new line's width. With a limit of 2, "abcde" becomes "abcd", a break and "e".
            if (width > limit) {
                wrapped += '\n';
                width = widthOf(character);
            }
            if (character == '\n')
                width = 0;
        }
        wrapped.append(text, start, at - start);
    }
    return wrapped;
}

// Breaks only at blanks and counts text units, not widths. With a limit of 10, "hello" counts 6
// with its blank, "world" would bring that to 12, and so the blank between them becomes a line
// break.
String wrapAtBlanks(const String& text, int limit)
{
    String wrapped;
    int width = 0;
    // Tracks the width of the current line. A piece as long as the limit starts the count again,
    // and a piece with its own break leaves what follows the break: "ab\ncde" has length 6 with
    // the break at 2, so 4 remain, three letters and room for a blank. Other pieces add their
    // length and one blank.
    const auto add = [&](std::string_view piece) {
        const int length = textUnits(piece);
        const int lineBreak = findUnits(piece, "\n");
        if (length >= limit)
            width = 0;
        else if (lineBreak >= 0 && width + lineBreak < limit)
            width = length - lineBreak;
        else
            width += length + 1;
    };
    const auto pieces = split(text, " ");
    for (size_t i = 0; i < pieces.size(); ++i) {
        const std::string_view piece = pieces[i];
        char separator = ' ';
        if (piece == "\n") {
            width = 0;
        } else if (!piece.empty() && !(piece.size() == 1 && isBracket(piece[0]))) {
            // Empty pieces and lone brackets don't reach this point, so they add nothing to the
            // width.
            add(piece);
            if (width > limit) {
                separator = '\n';
                width = 0;
                // The piece now stands on the new line and has to be counted there again.
                add(piece);
            }
        }
        if (i > 0)
            wrapped += separator;
        wrapped += piece;
    }
    return wrapped;
}

// An override for tests wins if it is text, then the messages in returnMsg, and last the strings
// table.
Value findText(const ModelGame* game, const Value& id)
{
    if (const Value changed = TestOverrides::find(TestOverrides::Texts, id); changed.isText())
        return changed;
    if (!game)
        return {};
    const Value text = game->returnMsg[id];
    return text.isNone() ? game->strings[id] : text;
}

// Follows a path step by step, so "a:b" reads the entry b inside the entry a.
Value findPath(const String& path, Value data)
{
    for (const std::string_view step : split(path, ":"))
        data = data[step];
    return data;
}

String indentation(int depth) { return String(std::max(depth, 0), '\t'); }

// Tells toString which keys can stand without quotes: ASCII letters, digits and underscores, not
// starting with a digit.
bool isPlainKey(std::string_view key)
{
    const auto isPlain = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
    };
    return !key.empty() && !(key[0] >= '0' && key[0] <= '9') && std::all_of(key.begin(), key.end(), isPlain);
}

}

String Tools::getLanguageStr(const Value& value, std::initializer_list<Value> arguments)
{
    return getLanguageStr(value, std::vector<Value>(arguments));
}

String Tools::getLanguageStr(const Value& value, const std::vector<Value>& arguments)
{
    const Value text = findText(findModel<ModelGame>(), value);
    // A missing text is recorded, announced on screen and replaced by a message with its number,
    // so the caller still has something to show.
    if (text.isNone()) {
        AssetManager::noteMissing("text", value.toText());
        const String missing = "文本编号 " + value.toText();
        EffectManager::instance().addBarrage(missing + " 缺失！");
        return missing;
    }
    return arguments.empty() ? text.toText() : replaceString(text.toText(), Value::list(arguments));
}

String Tools::replaceString(const String& value, const Value& args)
{
    String text = value;
    for (int i = 0; i < args.size(); ++i) {
        // Arguments that are neither text nor number leave their placeholder standing. "@0 of @1"
        // with 3 and 5 gives "3 of 5".
        if (const Value argument = args[i]; argument.isText() || argument.isNumeric())
            replaceAll(text, "@" + std::to_string(i), argument.toText());
    }
    return text;
}

String Tools::subReplaceColorArr(const String& input, const Value& args, const Value& colorArr)
{
    String text = input;
    for (int i = 0; i < args.size(); ++i) {
        String part = args[i].toText();
        // A colour of 0 means none, and the part then goes in without a tag.
        if (const auto color = static_cast<uint32_t>(colorArr[i].toInt()))
            part = fontTag(color).append(part).append(kFontEnd);
        replaceAll(text, "<" + std::to_string(i) + ">", part);
    }
    return text;
}

String Tools::formatString(const String& value, const Value& data)
{
    String text = value;
    // The names come from the untouched input, one for each placeholder, and each replaces the
    // first match left in the working text. A name that occurs twice is therefore filled in twice.
    // Values that aren't found read "null".
    for (const String& name : getStringMsgs(value)) {
        const Value found
            = name.find(':') == String::npos ? getValueByObject(name, data) : findPath(name, data);
        const String placeholder = "@" + name + "@";
        if (const size_t at = text.find(placeholder); at != String::npos)
            text.replace(at, placeholder.size(), found.toText("null"));
    }
    return text;
}

std::vector<String> Tools::getStringMsgs(const String& value)
{
    const auto pieces = split(value, "@");
    std::vector<String> names;
    // Every second piece lies between two marks: "a@x@b@y@" gives x and y. A name without its
    // closing mark yields an empty one.
    for (size_t i = 1; i < pieces.size(); i += 2)
        names.emplace_back(i + 1 < pieces.size() ? pieces[i] : std::string_view());
    return names;
}

Value Tools::getValueByObject(const String& key, const Value& data)
{
    Value entry = data[key];
    // Goes inward by the same key as long as it meets records: with the key hp, a record hp that
    // holds hp 5 gives 5. Lists and other kinds end as no value.
    for (int depth = 0; entry.isRecord() && depth < 100; ++depth) // A record may hold itself.
        entry = entry[key];
    return entry.isBool() || entry.isNumeric() || entry.isText() ? entry : Value();
}

String Tools::formatColor(const String& value, const Value& colors, int size, int lineMax)
{
    if (value.empty())
        return {};
    const Value set = colors.isNone() ? Value(Config::COLOR_W_G_Y_G) : colors;
    const auto colorOf = [&set](int slot) { return static_cast<uint32_t>(set[slot].toInt()); };
    // Lines are broken before the tags go in, since the letters of a tag would otherwise count
    // towards the width.
    String text = formatLineMax(value, lineMax);
    // Slots 1, 2 and 3 colour the text in round, square and curly brackets. Slot 2, for example,
    // uses positions 2 and 3 of kBrackets. A colour of 0 leaves its brackets in the text. The tags
    // contain no brackets themselves, so later slots don't touch earlier tags.
    for (int slot = 1; slot <= 3; ++slot) {
        if (const uint32_t color = colorOf(slot)) {
            replaceAll(text, kBrackets.substr(2 * slot - 2, 1), fontTag(color));
            replaceAll(text, kBrackets.substr(2 * slot - 1, 1), kFontEnd);
        }
    }
    // Slot 0 colours the text as a whole and is the only one that sets the size; with 0, the text
    // gets neither.
    const uint32_t color = colorOf(0);
    return color ? sizedFontTag(color, size).append(text).append(kFontEnd) : text;
}

String Tools::formatLineMax(const String& value, int lineMax)
{
    const auto game = findModel<ModelGame>();
    const int limit = std::max(lineMax, 1);
    // The limit is in full-width characters. English text is counted in units, and as Latin
    // letters are about half as wide, it gets twice the number.
    return game && game->isEnglish ? wrapAtBlanks(value, 2 * limit) : wrapAnywhere(value, limit);
}

String Tools::formatFontColor(const String& value, uint32_t color, int size)
{
    return sizedFontTag(color, size).append(value).append(kFontEnd);
}

String Tools::formatLine(const std::vector<String>& arr, const String& align)
{
    String text;
    for (const String& item : arr)
        text += "<P ALIGN ='" + align + "'>" + item + "</P>";
    return text;
}

String Tools::replaceColor(const String& value, uint32_t color)
{
    const String code = colorCode(color);
    String text;
    for (size_t at = 0; at < value.size();) {
        if (value[at] != '#') {
            text += value[at++];
            continue;
        }
        size_t end = at + 1;
        // Takes up to six characters after the # without checking that they are digits. Whole
        // characters are stepped over, so one of several bytes is not cut in two.
        for (int i = 0; i < 6 && end < value.size(); ++i)
            nextCharacter(value, end);
        text += code;
        at = end;
    }
    return text;
}

// Halves are dropped at the end: "abc" measures 1.5 and gives 1.
int Tools::getStringLength(const String& value)
{
    double width = 0;
    for (size_t at = 0; at < value.size();)
        width += widthOf(nextCharacter(value, at));
    return static_cast<int>(width);
}

int Tools::searchString(const String& msg, std::initializer_list<std::string_view> parts)
{
    int count = 0;
    for (const std::string_view part : parts) {
        // Splitting gives one piece more than there are matches. Empty parts are skipped because
        // split can't take an empty mark.
        if (!part.empty())
            count += static_cast<int>(split(msg, part).size()) - 1;
    }
    return count;
}

String Tools::fillString(const Value& value, int fillLength, const String& fillCode, bool isFront)
{
    String text = value.toText();
    String filling;
    // The length counts text units, and a text that is already long enough comes back uncut.
    for (int missing = fillLength - textUnits(text); missing > 0; --missing)
        filling += fillCode;
    return isFront ? filling + text : text + filling;
}

String Tools::trim(const String& value)
{
    // Removes the first blank only, wherever it stands: "a b c" becomes "ab c".
    const size_t blank = value.find(' ');
    return blank == String::npos ? value : String(value).erase(blank, 1);
}

String Tools::getSpaceString(int count)
{
    String spaces;
    for (int i = 0; i < count; ++i)
        spaces += "　";
    return spaces;
}

String Tools::replaceReg(const String& input, const String& replace, const String& replaceWith)
{
    String text = input;
    replaceAll(text, replace, replaceWith);
    return text;
}

std::vector<int> Tools::getValueByString(const String& value, const String& tag, int)
{
    if (tag.empty())
        return {};
    const auto pieces = split(value, tag);
    std::vector<int> numbers;
    // Starts at 1 because the text before the first tag is no value: "x#3#5" with the tag "#"
    // gives 3 and 5.
    for (size_t i = 1; i < pieces.size(); ++i)
        numbers.push_back(Value(pieces[i]).toInt());
    return numbers;
}

String Tools::toString(const Value& obj, int _step, bool)
{
    const int depth = _step + 1;
    if (obj.isNone())
        return "null";
    if (obj.isBool() || obj.isNumeric())
        return obj.toText();
    if (obj.isText())
        return "\"" + obj.toText() + "\"";
    if (obj.isDate())
        return "new Date(" + numberToText(obj.dateMs()) + ")";
    constexpr int kDeepest = 100; // A record may hold itself.
    if ((!obj.isList() && !obj.isRecord()) || depth > kDeepest)
        return {};
    // Containers with two or more entries are spread over lines, one entry to a line, while
    // shorter ones stay on a single line. Nested ones that are spread begin on a line of their
    // own.
    const bool isSpread = obj.size() > 1;
    String text = isSpread ? (depth > 1 ? "\n" : "") + indentation(depth - 1) : String();
    text += obj.isList() ? '[' : '{';
    bool isFirst = true;
    for (const auto& [key, value] : obj.entries()) {
        if (!std::exchange(isFirst, false))
            text += ',';
        if (isSpread)
            text += "\n" + indentation(depth);
        if (obj.isRecord())
            text += (isPlainKey(key.textView()) ? key.toText() : "\"" + key.toText() + "\"") + ":";
        // Passing depth on as the step indents the nested value one level further and brings the
        // recursion closer to its limit.
        text += toString(value, depth);
    }
    if (isSpread)
        text += "\n" + indentation(depth - 1);
    return text += obj.isList() ? ']' : '}';
}
