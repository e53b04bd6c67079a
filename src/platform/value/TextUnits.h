#pragma once

#include "platform/value/Object.h"

// Lengths, positions, cuts and limits count UTF-16 units: characters beyond U+FFFF count two.
int textUnits(std::string_view utf8);
// From a position, so many units; the rest when the count is missing. Never cuts a character: one that would
// be halved is left out.
String cutUnits(std::string_view utf8, int from, int count = 0x7FFFFFFF);
// The unit at which the needle begins, or -1.
int findUnits(std::string_view utf8, std::string_view needle, int from = 0);

// Decoding. Bad bytes read as U+FFFD, one for each.
char32_t nextCharacter(std::string_view utf8, size_t& position);
std::u32string toCharacters(std::string_view utf8);
String fromCharacters(std::u32string_view characters);
void appendCharacter(String& utf8, char32_t character);
String validUtf8(std::string_view bytes);
