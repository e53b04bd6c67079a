/*
 * Makes Ed25519 keys, signs a module by appending the signature to its bytes, and tests such files
 * through OpenSSL. The build's side goes through require() and ends the program on failure,
 * whereas isSigned() answers false.
 */
#include "platform/file/ModuleSignature.h"

#include <cstdlib>
#include <memory>
#include <openssl/evp.h>

namespace {

struct Free {
    void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
    void operator()(EVP_MD_CTX* context) const { EVP_MD_CTX_free(context); }
};
using Key = std::unique_ptr<EVP_PKEY, Free>;
using Context = std::unique_ptr<EVP_MD_CTX, Free>;

// Signing happens at build time only; a module without its signature must not come out of it.
void require(bool isDone)
{
    // An abort rather than an assert, so that the check remains in builds with NDEBUG.
    if (!isDone)
        std::abort();
}

Key openKey(const SigningKey& key)
{
    Key opened(EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, key.secret.data(), key.secret.size()));
    require(opened != nullptr);
    return opened;
}

}

SigningKey SigningKey::create()
{
    const Key made(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"));
    SigningKey key;
    // OpenSSL reads the room in the buffer from this and writes back the length it used, so it
    // must be set before the call.
    size_t size = key.secret.size();
    require(made && EVP_PKEY_get_raw_private_key(made.get(), key.secret.data(), &size) == 1);
    return key;
}

PublicKey SigningKey::publicKey() const
{
    PublicKey key;
    size_t size = key.size();
    // The public half is computed from the secret, which is why a key file needs to hold only the
    // secret.
    require(EVP_PKEY_get_raw_public_key(openKey(*this).get(), key.data(), &size) == 1);
    return key;
}

std::vector<uint8_t> signModule(ByteView code, const SigningKey& key)
{
    std::vector<uint8_t> file(code.begin(), code.end());
    file.resize(code.size() + kSignatureSize);
    const Key opened = openKey(key);
    const Context context(EVP_MD_CTX_new());
    size_t size = kSignatureSize;
    // Ed25519 brings its own hash, so the digest stays null, and it takes the whole message in one
    // call. With 1000 bytes of code the signature fills bytes 1000 to 1063.
    require(EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, opened.get()) == 1
        && EVP_DigestSign(context.get(), file.data() + code.size(), &size, code.data(), code.size()) == 1);
    return file;
}

bool isSigned(ByteView file, const PublicKey& key)
{
    if (file.size() < kSignatureSize)
        return false;
    const ByteView code = file.first(file.size() - kSignatureSize);
    const Key opened(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, key.data(), key.size()));
    const Context context(EVP_MD_CTX_new());
    // Compared with 1 because OpenSSL may report errors by negative numbers, which would count as
    // true.
    return opened && context
        && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, opened.get()) == 1
        && EVP_DigestVerify(
               context.get(), file.data() + code.size(), kSignatureSize, code.data(), code.size())
        == 1;
}
