#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Scope.h"

#include <array>

// A main module hands over its entry by one exported function. The interface number is derived from the
// platform's public headers, the compiler and its settings, so that a module built against anything else is
// refused.
using ModuleEntry = void (*)(std::span<const Value> arguments);
struct ModuleExport {
    uint64_t interfaceNumber;
    ModuleEntry entry;
};

// Stands once in a module's sources, which also include "platform/file/InterfaceNumber.h".
#define LANTERNWARD_MODULE(ENTRY)                                                                            \
    extern "C" __attribute__((visibility("default"))) ModuleExport lanternwardModule()                       \
    {                                                                                                        \
        return { kInterfaceNumber, ENTRY };                                                                  \
    }

using PublicKey = std::array<uint8_t, 32>;

namespace Module {

// Opens a signed module and gives its entry, or null for a file that is missing, wrongly signed or of another
// interface. A module is never closed: opening its file name again tests the file and gives the same entry.
Ref<Cancelable> open(std::string_view address, Callback<void(ModuleEntry)> done);

// The key whose signatures count. The shell sets its own at start.
void trust(const PublicKey& key);

// The file only selects this code, as on systems that forbid loading any. The file's signature is tested all
// the same.
void linkIn(std::string_view fileName, ModuleEntry entry);

}

// Signing: the last 64 bytes of a module's file are the Ed25519 signature of all before them.
struct SigningKey {
    std::array<uint8_t, 32> secret;
    PublicKey publicKey() const;
    static SigningKey create();
};
Bytes signModule(ByteView code, const SigningKey& key);
[[nodiscard]] bool isSigned(ByteView file, const PublicKey& key);
