/*
 * Turns a source text into JSON and words complaints so that they point at a file and line. When
 * the strict reader refuses a text, a second walk with simdjson finds where it goes wrong.
 * Complaints about content that parses go by a word instead, whose first place in the text gives
 * the line.
 */
#include "pack/Source.h"

#include "platform/value/Json.h"

#include <algorithm>
#include <simdjson.h>

namespace {

int lineAt(std::string_view text, size_t position)
{
    return 1
        + static_cast<int>(std::count(text.begin(), text.begin() + std::min(position, text.size()), '\n'));
}

// The on-demand parser checks a value only when it is read, so keys and values are read here and
// thrown away; the first bad one throws.
void visit(simdjson::ondemand::value value)
{
    switch (value.type()) {
    case simdjson::ondemand::json_type::object:
        for (auto field : value.get_object()) {
            (void)std::string_view(field.unescaped_key());
            visit(field.value());
        }
        break;
    case simdjson::ondemand::json_type::array:
        for (auto item : value.get_array())
            visit(item.value());
        break;
    case simdjson::ondemand::json_type::string:
        (void)std::string_view(value.get_string());
        break;
    case simdjson::ondemand::json_type::number:
        (void)double(value.get_double());
        break;
    case simdjson::ondemand::json_type::boolean:
        (void)bool(value.get_bool());
        break;
    default:
        (void)value.is_null();
    }
}

// The strict reader only says that a text is bad; this one says where.
int badJsonLine(const String& text)
{
    // simdjson may read a little past the end, hence the padded copy. Offsets in it are those of
    // the text.
    const simdjson::padded_string padded(text);
    simdjson::ondemand::parser parser;
    simdjson::ondemand::document document;
    if (parser.iterate(padded).get(document) != simdjson::SUCCESS)
        return lineAt(text, text.size());
    try {
        visit(document.get_value());
    } catch (const simdjson::simdjson_error&) {
        const char* place = nullptr;
        if (document.current_location().get(place) == simdjson::SUCCESS)
            return lineAt(text, static_cast<size_t>(place - padded.data()));
    }
    // Nothing threw or no place is known, so the last line is blamed.
    return lineAt(text, text.size());
}

}

SourceFault::SourceFault(const std::filesystem::path& file, int line, std::string_view message)
    : std::runtime_error(file.string() + ":" + std::to_string(line) + ": " + String(message))
{
}

Value Source::json() const
{
    if (auto value = readJson(text))
        return *value;
    throw SourceFault(path, badJsonLine(text), "is no JSON from here on");
}

int Source::lineOf(std::string_view word) const
{
    // The quoted form goes first, so that "at" finds the key and not the middle of "beat".
    const size_t quoted = text.find('"' + String(word) + '"');
    const size_t position = quoted != String::npos ? quoted : text.find(word);
    return position == String::npos ? 1 : lineAt(text, position);
}

void Source::fail(std::string_view word, std::string_view message) const
{
    throw SourceFault(path, lineOf(word), message);
}
