#pragma once

#include "platform/file/ModuleSignature.h"
#include "platform/value/Scope.h"

// A main module: a signed shared object that hands over its entry by one exported function. The interface
// number is derived at build time from the platform's public headers, the compiler and its settings, so that
// a module made for anything else is refused.
using ModuleEntry = void (*)(std::span<const Value> arguments);
struct ModuleExport {
    uint64_t interfaceNumber;
    ModuleEntry entry;
};

namespace Module {

// Gives the module's entry, or null for a file that is missing, wrongly signed or made for another interface.
// The signature is tested at every opening. A module is never closed: opening its file name again gives the
// same entry.
Ref<Cancelable> open(std::string_view address, Callback<void(ModuleEntry)> done);

// The key whose signatures count. The shell sets its own at start.
void trust(const PublicKey& key);

// The file only selects this code, as on systems that forbid loading any. It must be signed all the same.
void linkIn(std::string_view fileName, ModuleEntry entry);

}
