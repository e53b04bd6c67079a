/*
 * Turns text into percent-encoded form and back, and builds and splits form variables on top of
 * that. Both encoders share one loop and differ in the marks they keep. Text is handled byte by
 * byte, so a character of several UTF-8 bytes becomes several %XX. Form fields are split at & and
 * = before they are decoded, so encoded marks inside a name or value don't split it.
 */
#include "platform/value/Encoding.h"

namespace {

bool isKept(char character, std::string_view marks)
{
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z')
        || (character >= '0' && character <= '9') || marks.find(character) != std::string_view::npos;
}

String encode(std::string_view text, std::string_view keptMarks)
{
    String result;
    result.reserve(text.size());
    for (const char character : text) {
        if (isKept(character, keptMarks)) {
            result += character;
            continue;
        }
        const auto byte = static_cast<unsigned char>(character);
        result += '%';
        result += "0123456789ABCDEF"[byte >> 4];
        result += "0123456789ABCDEF"[byte & 15];
    }
    return result;
}

int hexDigit(char character)
{
    const auto place = std::string_view("0123456789abcdefABCDEF").find(character);
    if (place == std::string_view::npos)
        return -1;
    // Capitals stand 6 places too far along: "A" is found at 16 and means 10.
    return static_cast<int>(place < 16 ? place : place - 6);
}

String decodeField(std::string_view text)
{
    String spaced(text);
    // Must come before the decoding, or a real plus sent as %2B would become a blank too.
    std::replace(spaced.begin(), spaced.end(), '+', ' ');
    return decodeComponent(spaced);
}

}

String encodeComponent(std::string_view text) { return encode(text, "-_.!~*'()"); }

String encodeUri(std::string_view text) { return encode(text, ";/?:@&=+$,-_.!~*'()#"); }

String decodeComponent(std::string_view text)
{
    String result;
    result.reserve(text.size());
    for (size_t index = 0; index < text.size(); ++index) {
        // Both digits must be there: "%4" at the end of the text is copied as it is.
        const int high = text[index] == '%' && index + 2 < text.size() ? hexDigit(text[index + 1]) : -1;
        const int low = high < 0 ? -1 : hexDigit(text[index + 2]);
        if (low < 0) {
            result += text[index];
            continue;
        }
        result += static_cast<char>(high << 4 | low);
        index += 2;
    }
    return result;
}

String encodeForm(const Value& fields)
{
    String form;
    const auto add = [&](const Value& name, const Value& value) {
        if (value.isNone())
            return;
        if (!form.empty())
            form += '&';
        form += encodeComponent(name.toText()) + '=' + encodeComponent(value.toText());
    };
    for (const auto& [name, value] : fields.entries()) {
        if (!value.isList()) {
            add(name, value);
            continue;
        }
        for (const Value& item : value.items())
            add(name, item);
    }
    return form;
}

Value decodeForm(std::string_view text)
{
    const Value fields = Value::record();
    while (!text.empty()) {
        const std::string_view field = text.substr(0, text.find('&'));
        text.remove_prefix(std::min(text.size(), field.size() + 1));
        if (field.empty())
            continue;
        // Without "=" the whole field is the name and the value is an empty text. Later "=" belong
        // to the value: "a=b=c" gives "b=c".
        const size_t split = std::min(field.find('='), field.size());
        const Value name = decodeField(field.substr(0, split));
        const Value value = decodeField(field.substr(std::min(field.size(), split + 1)));
        // Decoded values are texts, so a list here means that the name came at least twice. For
        // "a=1&a=2&a=3" the second turns "1" into a list and the third is pushed onto the list
        // that the record holds.
        const Value known = fields[name];
        if (known.isList())
            known.push(value);
        else
            fields.set(name, known.isNone() ? value : Value::list({ known, value }));
    }
    return fields;
}
