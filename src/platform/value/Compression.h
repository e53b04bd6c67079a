#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Value.h"

#include <optional>

constexpr size_t kInflateLimit = 256u << 20;

enum class Packing { Small, Stored }; // Stored: for what is compressed already, and read much faster.

constexpr int kDeflaterVersion = 1; // As kAmf3WriterVersion.

// The zlib form. Any thread may call these.
Bytes deflateBytes(ByteView bytes, Packing packing = Packing::Small);
// Empty for damaged or cut-off data, and when the result would be longer than the limit.
[[nodiscard]] std::optional<Bytes> inflateBytes(ByteView bytes, size_t limit = kInflateLimit);
