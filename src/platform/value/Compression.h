#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Value.h"

#include <optional>

constexpr size_t kInflateLimit = 256u << 20;

// The zlib form. Any thread may call these.
Bytes deflateBytes(ByteView bytes);
// Empty for damaged or cut-off data, and when the result would be longer than the limit.
[[nodiscard]] std::optional<Bytes> inflateBytes(ByteView bytes, size_t limit = kInflateLimit);
