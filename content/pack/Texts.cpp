/*
 * Escapes text for XML, reads a record of colours by token, and packs a value as deflated AMF3.
 */
#include "pack/Texts.h"

#include "platform/value/Amf3.h"

String escapeXml(std::string_view text)
{
    String escaped;
    // An apostrophe stays as it is, so attributes must stand in double quotes.
    for (const char character : text) {
        switch (character) {
        case '&':
            escaped += "&amp;";
            break;
        case '<':
            escaped += "&lt;";
            break;
        case '"':
            escaped += "&quot;";
            break;
        default:
            escaped += character;
        }
    }
    return escaped;
}

Colours readColours(const Value& record)
{
    Colours colours;
    for (const auto& [token, colour] : record.entries())
        colours[token.toText()] = colour.toText();
    return colours;
}

Bytes packValue(const Value& value, Packing packing)
{
    const auto bytes = writeAmf3(value);
    // The writer gives nothing for such a value, and the step fails with this message.
    if (!bytes)
        throw SourceFault("a record is nested too deeply to be written");
    return deflateBytes(*bytes, packing);
}
