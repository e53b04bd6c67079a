/*
 * Both digests go through one helper, which has OpenSSL hash the whole input in one call and
 * writes each byte of the result as two hex digits, high half first.
 */
#include "platform/value/Digest.h"

#include <openssl/evp.h>

namespace {

String digest(ByteView bytes, const EVP_MD* kind)
{
    std::array<unsigned char, EVP_MAX_MD_SIZE> result;
    unsigned size = 0;
    [[maybe_unused]] const int isDone
        = EVP_Digest(bytes.data(), bytes.size(), result.data(), &size, kind, nullptr);
    assert(isDone);
    String hex;
    // The array fits the longest digest, but just size bytes are filled: 32 for SHA-256, 16 for
    // MD5.
    for (const unsigned char byte : std::span(result).first(size)) {
        hex += "0123456789abcdef"[byte >> 4];
        hex += "0123456789abcdef"[byte & 15];
    }
    return hex;
}

}

String sha256(ByteView bytes) { return digest(bytes, EVP_sha256()); }

String md5(ByteView bytes) { return digest(bytes, EVP_md5()); }
