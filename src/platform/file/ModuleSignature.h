#pragma once

#include "platform/value/ByteView.h"

#include <array>
#include <vector>

// The last 64 bytes of a module's file are the Ed25519 signature of all before them.
constexpr size_t kSignatureSize = 64;

using PublicKey = std::array<uint8_t, 32>;

struct SigningKey {
    std::array<uint8_t, 32> secret;

    static SigningKey create();
    PublicKey publicKey() const;
};

std::vector<uint8_t> signModule(ByteView code, const SigningKey& key);
[[nodiscard]] bool isSigned(ByteView file, const PublicKey& key);
