#pragma once

#include "platform/value/Object.h"

// "mode|r,g,b", or "mode" with factors 1. Factors multiply the output colour and go from 0 to 300 and more.
enum class BlendMode : uint8_t { Auto, Normal, Add, Multiply, Screen, Erase, None, Below };

struct Blend {
    BlendMode mode = BlendMode::Auto;
    float red = 1, green = 1, blue = 1;
    bool operator==(const Blend&) const = default;
};

Blend parseBlend(std::string_view text); // Unknown modes read as normal.
bool isBlendMode(std::string_view mode); // Whether the mode's name is known.
