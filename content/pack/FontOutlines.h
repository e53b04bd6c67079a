#pragma once

#include "platform/value/Value.h"

#include <filesystem>
#include <memory>

// Outlines of a font of the system.
class FontOutlines {
public:
    enum class Weight { Regular, Bold };
    explicit FontOutlines(Weight weight);
    ~FontOutlines();

    static std::filesystem::path file(Weight weight);

    // Around the pen on the baseline, for a size of 1000.
    struct Glyph {
        String path; // As SVG has it.
        double left, top, right, bottom;
        double step; // To the next pen.
    };
    std::optional<Glyph> glyph(char32_t character) const; // None when the font lacks it.

private:
    struct State;
    std::unique_ptr<State> m_state;
};

// The simplified-Chinese face of the system's collection with only the given characters, as a font file.
Bytes cutFont(FontOutlines::Weight weight, const std::u32string& characters);

// What a Chinese text may be made of: Latin letters, signs, and the characters of the usual set.
std::u32string commonCharacters();
