#include "platform/store/Cipher.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace {

// The library ends in the reverse order of its beginning: begun first, it outlives the workers and the store,
// which writes its last changes while the program ends.
[[maybe_unused]] const int g_isReady = OPENSSL_init_crypto(OPENSSL_INIT_LOAD_CRYPTO_STRINGS, nullptr);

constexpr size_t kNonceSize = 12;
constexpr size_t kTagSize = 16;
constexpr size_t kMostBytes = 1u << 30; // The library counts in int.

struct FreeContext {
    void operator()(EVP_CIPHER_CTX* context) const { EVP_CIPHER_CTX_free(context); }
};
using Context = std::unique_ptr<EVP_CIPHER_CTX, FreeContext>;

}

std::optional<CipherKey> createKey()
{
    CipherKey key;
    return RAND_bytes(key.data(), key.size()) == 1 ? std::optional(key) : std::nullopt;
}

// The sealed form is nonce, tag, encrypted bytes.
std::optional<Bytes> seal(ByteView plain, const CipherKey& key)
{
    const Context context(EVP_CIPHER_CTX_new());
    Bytes sealed(kNonceSize + kTagSize + plain.size());
    uint8_t* const tag = sealed.data() + kNonceSize;
    uint8_t* const body = tag + kTagSize;
    int length = 0;
    const bool isDone = plain.size() < kMostBytes && RAND_bytes(sealed.data(), kNonceSize) == 1
        && EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key.data(), sealed.data()) == 1
        && EVP_EncryptUpdate(context.get(), body, &length, plain.data(), static_cast<int>(plain.size())) == 1
        && EVP_EncryptFinal_ex(context.get(), body + length, &length) == 1
        && EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, tag) == 1;
    return isDone ? std::optional(std::move(sealed)) : std::nullopt;
}

std::optional<Bytes> unseal(ByteView sealed, const CipherKey& key)
{
    if (sealed.size() < kNonceSize + kTagSize || sealed.size() > kMostBytes)
        return {};
    const ByteView body = sealed.subspan(kNonceSize + kTagSize);
    Bytes tag(sealed.begin() + kNonceSize, sealed.begin() + kNonceSize + kTagSize);
    const Context context(EVP_CIPHER_CTX_new());
    Bytes plain(body.size() + 1); // Never without storage, which the library would take for something else.
    int length = 0;
    const bool isGenuine
        = EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key.data(), sealed.data()) == 1
        && EVP_DecryptUpdate(context.get(), plain.data(), &length, body.data(), static_cast<int>(body.size()))
            == 1
        && EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, tag.data()) == 1
        && EVP_DecryptFinal_ex(context.get(), plain.data() + length, &length) == 1;
    plain.pop_back();
    return isGenuine ? std::optional(std::move(plain)) : std::nullopt;
}
