#pragma once

#include "platform/value/Value.h"

#include <optional>

// Strict; empty for bad text.
[[nodiscard]] std::optional<Value> readJson(std::string_view text);

constexpr int kJsonWriterVersion = 1; // As kAmf3WriterVersion.

enum class JsonLayout { Compact, Indented }; // Indented by 4 blanks a level.

// Keeps the order of keys. What JSON cannot say (handles, NaN, infinities, a container inside itself) is
// written as null; a date as its milliseconds, bytes as a list of numbers.
String writeJson(const Value& value, JsonLayout layout = JsonLayout::Compact);
