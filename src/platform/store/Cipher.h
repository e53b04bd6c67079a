#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Value.h"

#include <array>
#include <optional>

// Authenticated encryption: whoever changes a byte of the sealed form is found out.
using CipherKey = std::array<uint8_t, 32>;

std::optional<CipherKey> createKey(); // Empty when the system gives no random bytes.
std::optional<Bytes> seal(ByteView plain, const CipherKey& key);
std::optional<Bytes> unseal(ByteView sealed, const CipherKey& key);
