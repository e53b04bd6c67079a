#pragma once

#include "platform/text/BitmapFont.h"

#include <vector>

class FontFace;

// The font that unknown aliases give, once it is loaded.
inline constexpr std::string_view kAppFont = "AppFont";

// Fonts by alias. Until the app font is registered, a built-in font with Chinese characters stands in.
// Fields that are shown already follow a later registration.
namespace Fonts {

// A font file (ttf, otf, ttc) under an alias; false when it cannot be read, and the alias keeps what it had.
bool add(std::string_view alias, std::vector<uint8_t> file, int face = 0);
void add(std::string_view alias, Ref<BitmapFont> font);
void remove(std::string_view alias);
bool has(std::string_view alias);

// What an alias gives. Glyphs that a font lacks come from the app font, then from the built-in one.
struct Family {
    const BitmapFont* bitmap = nullptr;
    FontFace* faces[3] = {}; // Tried in turn; null where there is none.
};
const Family& family(std::string_view alias);

// Goes up with every change: what was laid out before must be laid out again.
uint32_t generation();

}
