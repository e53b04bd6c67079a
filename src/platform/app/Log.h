#pragma once

#include <string_view>

// One line to standard error. Never hand over request or reply contents, store keys or values, typed text,
// or the query part of an address.
void logLine(std::string_view area, std::string_view text);

// Tests look at what was logged.
namespace LogCapture {
void begin();
std::string_view text();
void end();
}
