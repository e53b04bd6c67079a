/*
 * Opens signed shared objects and keeps their entries under the file name for the rest of the run.
 * The reading and checking happen in test(), which workThen runs on copies of the path and key;
 * the callback then loads the resulting memory file and fills the shared map. trust() has to come
 * before an opening, because without a key the file is refused. An entry set by linkIn() is handed
 * out without loading anything, though its file is still read and its signature tested.
 */
#include "platform/file/Module.h"

#include "platform/app/Log.h"
#include "platform/app/Work.h"
#include "platform/file/Files.h"
#include "platform/file/InterfaceNumber.h"
#include "platform/file/WholeFile.h"

#include <dlfcn.h>
#include <sys/mman.h>
#include <unistd.h>

namespace {

struct Modules {
    std::optional<PublicKey> key; // Without one nothing is trusted.
    // By file name: an update lies elsewhere, but is the same module.
    std::map<String, ModuleEntry, std::less<>> opened;
};

Modules& modules()
{
    static Modules instance;
    return instance;
}

struct TestedFile {
    String problem;
    int memory = -1; // A copy of the very bytes that were tested; nobody else can change it.
};

// Searches the raw bytes for the mark and compares the text right behind it, so nothing of the
// module has to run. If the file ends too early, substr gives fewer characters and the comparison
// fails.
bool fitsInterface(ByteView code)
{
    constexpr std::string_view mark = LANTERNWARD_INTERFACE_MARK;
    constexpr std::string_view number = LANTERNWARD_INTERFACE_NUMBER;
    const std::string_view text = textOf(code);
    const size_t found = text.find(mark);
    return found != std::string_view::npos && text.substr(found + mark.size(), number.size()) == number;
}

int copyToMemory(const String& name, ByteView code)
{
    constexpr unsigned executable = 0x10; // Newer systems want to be told; older ones refuse the word.
    int memory = ::memfd_create(name.c_str(), MFD_CLOEXEC | executable);
    if (memory < 0)
        memory = ::memfd_create(name.c_str(), MFD_CLOEXEC);
    // A write may take only part of the bytes, so the view shrinks by what was taken: after 4096
    // of 5000, the next round offers the other 904.
    while (memory >= 0 && !code.empty()) {
        const ssize_t written = ::write(memory, code.data(), code.size());
        if (written <= 0) {
            ::close(memory);
            return -1;
        }
        code = code.subspan(static_cast<size_t>(written));
    }
    return memory;
}

TestedFile test(const std::filesystem::path& path, const std::optional<PublicKey>& key, bool isKnown)
{
    const auto file = readWholeFile(path);
    if (!file)
        return { "cannot be read" };
    if (!key || !isSigned(*file, *key))
        return { "is not signed by the right key" };
    // For a known name the signature is all that matters. The result has no problem and no memory,
    // and the callback uses the entry it already has.
    if (isKnown)
        return {};
    // The subtraction can't wrap, since isSigned() has already refused files shorter than a
    // signature.
    const ByteView code = ByteView(*file).first(file->size() - kSignatureSize);
    if (!fitsInterface(code))
        return { "was made for another version" };
    const int memory = copyToMemory(path.filename().string(), code);
    return { memory < 0 ? "finds no memory" : "", memory };
}

ModuleEntry load(int memory)
{
    // The file stays open: the loader knows libraries by their path, and this one must not be taken for a
    // later one.
    const String path = "/proc/self/fd/" + std::to_string(memory);
    // RTLD_NOW makes a missing symbol fail here rather than in the middle of a later call.
    // RTLD_LOCAL keeps the module's names out of the lookups of other libraries; each module
    // exports the same two.
    void* const library = ::dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!library) {
        logLine("module", ::dlerror());
        ::close(memory);
        return nullptr;
    }
    const auto describe = reinterpret_cast<ModuleExport (*)()>(::dlsym(library, "lanternwardModule"));
    if (!describe)
        return nullptr;
    const ModuleExport description = describe();
    return description.interfaceNumber == LANTERNWARD_INTERFACE_NUMBER_VALUE ? description.entry : nullptr;
}

}

Ref<Cancelable> Module::open(std::string_view address, Callback<void(ModuleEntry)> done)
{
    // Without a slash rfind gives npos, and adding one wraps to 0, so the whole address is the
    // name. For "main/menu.so" it gives 4, and the name starts at 5.
    const String name(address.substr(address.rfind('/') + 1));
    const bool isKnown = modules().opened.contains(name);
    return workThen<TestedFile>([path = Files::systemPath(address), key = modules().key,
                                    isKnown] { return test(path, key, isKnown); },
        [name, done = std::move(done)](TestedFile& file) {
            auto& opened = modules().opened;
            if (!file.problem.empty()) {
                logLine("module", name + " " + file.problem);
                done(nullptr);
                return;
            }
            // Asked again because isKnown is from the time of the call: two openings of one name
            // may both have tested the file, and only the first to arrive here loads it.
            if (!opened.contains(name)) {
                const ModuleEntry entry = load(file.memory);
                if (!entry) {
                    logLine("module", name + " cannot be opened");
                    done(nullptr);
                    return;
                }
                opened.emplace(name, entry);
            } else if (file.memory >= 0) {
                ::close(file.memory); // It was opened in the meantime.
            }
            done(opened.find(name)->second);
        });
}

void Module::trust(const PublicKey& key) { modules().key = key; }

void Module::linkIn(std::string_view fileName, ModuleEntry entry)
{
    modules().opened.insert_or_assign(String(fileName), entry);
}
