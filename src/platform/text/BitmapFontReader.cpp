/*
 * Turns the XML of a picture font into a table of glyphs by character. It gives nothing if the
 * text can't be parsed, has no glyphs root or states a size under 1. Each number is made finite
 * and bounded on its way in.
 */
#include "platform/text/BitmapFontReader.h"

#include "platform/value/TextUnits.h"

#include <algorithm>
#include <cmath>
#include <pugixml.hpp>

namespace {

constexpr float kMaxLength = 16384; // Of anything in the file, in pixels.

float readLength(const pugi::xml_node& node, const char* name)
{
    // A missing attribute counts as 0, just as infinity and NaN do.
    const float length = node.attribute(name).as_float();
    return std::isfinite(length) ? std::clamp(length, -kMaxLength, kMaxLength) : 0;
}

// Cut to whole pixels: 12.7 gives 12, and -3 gives 0.
int readPixels(const pugi::xml_node& node, const char* name)
{
    return static_cast<int>(std::max(0.0f, readLength(node, name)));
}

}

std::optional<BitmapFontData> readBitmapFont(std::string_view xml)
{
    pugi::xml_document document;
    if (!document.load_buffer(xml.data(), xml.size(), pugi::parse_default, pugi::encoding_utf8))
        return std::nullopt;
    const pugi::xml_node root = document.child("glyphs");
    if (!root)
        return std::nullopt;

    BitmapFontData font;
    font.name = root.attribute("name").value();
    font.image = root.attribute("image").value();
    font.size = readLength(root, "size");
    if (font.size < 1)
        return std::nullopt;
    for (const pugi::xml_node node : root.children("glyph")) {
        const std::string_view characters = node.attribute("c").value();
        if (characters.empty())
            continue;
        size_t position = 0;
        // Only the first character of c counts, and a later glyph for the same one replaces the
        // earlier.
        font.glyphs[nextCharacter(characters, position)] = {
            readPixels(node, "x"),
            readPixels(node, "y"),
            readPixels(node, "w"),
            readPixels(node, "h"),
            readLength(node, "dx"),
            readLength(node, "dy"),
            std::max(0.0f, readLength(node, "step")),
        };
    }
    return font;
}
