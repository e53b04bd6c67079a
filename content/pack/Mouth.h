#pragma once

#include "platform/value/Value.h"

#include <vector>

// Who speaks.
struct Mouth {
    double size = 1; // Of the head: a small one sounds higher without singing higher.
    double breath = 0.06;
    double growl = 0; // To 1.
};

// A syllable like "ha", "yao" or "mm" of the letters below, gliding from one pitch to the other, in Hz. Empty
// when a letter is unknown.
std::vector<float> speak(
    std::string_view syllable, const Mouth& mouth, double fromHz, double toHz, double seconds);

constexpr std::string_view kLetters = "aeioumnlwyhbdgtks";
