#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Marked-up text: <FONT COLOR='#30205' SIZE='32'>, <P ALIGN='left'>, <A HREF='...'>, <BR>, <B>, <U>.
// Colours have 1 to 6 hex digits, sizes are device pixels. Reading never fails: unknown and unbalanced tags
// are passed over, and what is no tag shows as text.
struct MarkupSpan {
    enum class Align : uint8_t { Inherit, Left, Center, Right };

    size_t begin = 0; // In bytes of the shown text; it ends where the next one begins.
    int32_t color = -1; // -1: the field's.
    float sizePixels = 0; // 0: the field's.
    int link = -1; // Index into the links.
    Align align = Align::Inherit;
    bool isBold = false;
    bool isUnderlined = false;
};

struct Markup {
    std::string text; // What is shown; "\n" breaks.
    std::vector<MarkupSpan> spans; // The first begins at 0.
    std::vector<std::string> links;
};

Markup readMarkup(std::string_view source);

// So that a player's text shows as it was typed.
std::string escapeMarkup(std::string_view text);

// Line breaks are not counted; characters beyond U+FFFF count two.
int shownCharacters(std::string_view source);
