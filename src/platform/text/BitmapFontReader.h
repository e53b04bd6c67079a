#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

// A font made of pictures: <glyphs name image size> of <glyph c x y w h dx dy step>.
struct BitmapFontData {
    struct Glyph {
        int x = 0, y = 0, width = 0, height = 0; // On the image, in pixels.
        float dx = 0, dy = 0; // From the pen and from the top of a square as high as the size.
        float step = 0; // To the next pen.
    };
    std::string name;
    std::string image; // File name of the picture, beside the font's own.
    float size = 0; // At which one pixel of the image is one unit.
    std::unordered_map<char32_t, Glyph> glyphs;
};

// None when the text is no such font.
std::optional<BitmapFontData> readBitmapFont(std::string_view xml);
