#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Value.h"

#include <optional>

// The binary form of values, version 3 of the format. Objects with registered fields are written as records
// of them, other handles are left out: a field that holds one is missing, a list entry reads none.

// The first value in the bytes; empty for bad data. What follows it is ignored unless a place to note its
// length is given.
[[nodiscard]] std::optional<Value> readAmf3(ByteView bytes, size_t* usedBytes = nullptr);

// Goes up when a value is written as other bytes than before: whoever keeps files made of them makes them
// anew.
constexpr int kAmf3WriterVersion = 1;

// Empty when the value holds itself or is nested too deeply.
[[nodiscard]] std::optional<Bytes> writeAmf3(const Value& value);
// The same behind what the bytes hold already; false leaves them as they were.
[[nodiscard]] bool appendAmf3(Bytes& bytes, const Value& value);

// A deep copy as writing and reading would give it: objects become plain records, a value used twice stays
// one shared value. What cannot be written gives none.
Value cloneValue(const Value& value);
