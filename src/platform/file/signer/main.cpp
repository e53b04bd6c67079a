/*
 * Gives the build one signing key, kept in a file and created on first use, and from it either a
 * header with the public key or a signed module. Both actions get the key through readOrMakeKey(),
 * so they may run in either order.
 */
#include "platform/file/ModuleSignature.h"
#include "platform/file/WholeFile.h"

#include <cstdio>

namespace {

std::optional<SigningKey> readKey(const char* path)
{
    const auto file = readWholeFile(path);
    SigningKey key;
    // A file that isn't exactly 32 bytes long counts as no key, and readOrMakeKey() then puts a
    // new one in its place.
    if (!file || file->size() != key.secret.size())
        return {};
    std::copy(file->begin(), file->end(), key.secret.begin());
    return key;
}

// Two builds may begin at once; the key that is there first stays.
SigningKey readOrMakeKey(const char* path)
{
    if (const auto key = readKey(path))
        return *key;
    const SigningKey key = SigningKey::create();
    // Reads the file again after writing, because another build may have put its own key there in
    // between.
    return writeWholeFile(path, key.secret, FileAccess::OwnerOnly) ? readKey(path).value_or(key) : key;
}

bool writeHeader(const char* path, const PublicKey& key)
{
    std::string text = "#pragma once\n\n#include \"platform/file/ModuleSignature.h\"\n\n"
                       "inline constexpr PublicKey kModulePublicKey {";
    for (const uint8_t byte : key)
        text += " " + std::to_string(byte) + ",";
    text += " };\n";
    // An unchanged header isn't written, so its time stays and the sources that include it needn't
    // be compiled again.
    const auto present = readWholeFile(path);
    return (present && textOf(*present) == text) || writeWholeFile(path, bytesOf(text));
}

}

// The build's tool: makes the key that signs main modules, and signs them.
int main(int count, char** arguments)
{
    // The count includes the program's name: "key" comes with 4 and "sign" with 5. With other
    // counts the action is empty and the usage is printed.
    const std::string_view action = count == 4 || count == 5 ? arguments[1] : "";
    bool isDone = false;
    if (action == "key" && count == 4) {
        isDone = writeHeader(arguments[3], readOrMakeKey(arguments[2]).publicKey());
    } else if (action == "sign" && count == 5) {
        const auto code = readWholeFile(arguments[3]);
        isDone = code && writeWholeFile(arguments[4], signModule(*code, readOrMakeKey(arguments[2])));
    } else {
        std::fputs("module-signer key KEY HEADER\nmodule-signer sign KEY SHARED_OBJECT MODULE\n", stderr);
    }
    return isDone ? 0 : 1;
}
