/*
 * Turns addresses into paths on disk and reads, writes, lists and removes what lies there. Each
 * function that takes an address goes through systemPath, which answers a refusal with an empty
 * path. The folders behind the roots are looked up on first use and then kept in one shared
 * record, which setFolder can fill beforehand. Loads work out their path at the call and leave
 * reading and converting to the job.
 */
#include "platform/file/Files.h"

#include "platform/app/Log.h"
#include "platform/app/Work.h"
#include "platform/file/WholeFile.h"
#include "platform/value/TextUnits.h"

#include <cstdlib>
#include <fcntl.h>
#include <sys/stat.h>

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kApplicationName = "lanternward";
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

// A variable that is unset or holds a relative path gives an empty path, which callers take as
// "not set" and go on to their next choice.
fs::path environmentPath(const char* variable)
{
    const char* text = std::getenv(variable);
    const fs::path path = text ? text : "";
    return path.is_absolute() ? path : fs::path();
}

// The desktop's name depends on the player's language; the system notes it in a file of the form
// KEY="$HOME/name".
fs::path desktopFolder()
{
    const fs::path home = environmentPath("HOME");
    fs::path settings = environmentPath("XDG_CONFIG_HOME");
    if (settings.empty())
        settings = home / ".config";
    const auto file = readWholeFile(settings / "user-dirs.dirs");
    const std::string_view text = file ? textOf(*file) : std::string_view();
    // The line break in front ties the key to the start of a line, so that "#XDG_DESKTOP_DIR="
    // does not match.
    constexpr std::string_view key = "\nXDG_DESKTOP_DIR=\"";
    if (const size_t start = text.find(key); start != std::string_view::npos) {
        std::string_view value = text.substr(start + key.size());
        value = value.substr(0, value.find('"'));
        constexpr std::string_view homePrefix = "$HOME/";
        // With HOME=/home/a, "$HOME/Bureau" gives /home/a/Bureau. A value that is neither of this
        // form nor absolute falls through to "Desktop".
        if (value.starts_with(homePrefix))
            return home / value.substr(homePrefix.size());
        if (value.starts_with('/'))
            return value;
    }
    return home / "Desktop";
}

fs::path usualFolder(FileRoot root)
{
    std::error_code error;
    switch (root) {
    case FileRoot::Application:
        if (const fs::path set = environmentPath("LANTERNWARD_APP"); !set.empty())
            return set;
        // When the link cannot be read this is an empty path, which folder() does not keep: it
        // looks again at the next call.
        return fs::read_symlink("/proc/self/exe", error).parent_path();
    case FileRoot::Storage: {
        if (const fs::path set = environmentPath("LANTERNWARD_DATA"); !set.empty())
            return set / "storage";
        fs::path data = environmentPath("XDG_DATA_HOME");
        if (data.empty())
            data = environmentPath("HOME") / ".local/share";
        return data / kApplicationName / "storage";
    }
    case FileRoot::Desktop:
        if (const fs::path set = environmentPath("LANTERNWARD_DESKTOP"); !set.empty())
            return set;
        return desktopFolder();
    }
    return {};
}

struct Places {
    std::map<FileRoot, fs::path> folders;
    std::optional<uint64_t> freeSpace;
};

Places& places()
{
    static Places instance;
    return instance;
}

// Compares whole names, not letters: /data/storage holds /data/storage/a and itself, but not
// /data/storage-private, which a plain text prefix would let in.
bool isBelow(const fs::path& path, const fs::path& folder)
{
    const auto difference = std::mismatch(folder.begin(), folder.end(), path.begin(), path.end());
    return difference.first == folder.end();
}

double createdMs(const fs::path& path)
{
    struct statx status { };
    if (::statx(AT_FDCWD, path.c_str(), 0, STATX_BTIME | STATX_MTIME, &status) != 0)
        return 0;
    // The mask tells which times the file system really filled in; without a time of birth the
    // last change stands in. Fractions are cut to whole milliseconds: 5 s and 1,999,999 ns give
    // 5001.
    const auto& time = status.stx_mask & STATX_BTIME ? status.stx_btime : status.stx_mtime;
    return static_cast<double>(time.tv_sec) * 1000 + time.tv_nsec / 1'000'000;
}

String textFrom(ByteView bytes)
{
    std::string_view text = textOf(bytes);
    if (text.starts_with(kByteOrderMark))
        text.remove_prefix(kByteOrderMark.size());
    return validUtf8(text);
}

template <class Result>
Ref<Cancelable> load(std::string_view address, std::function<std::optional<Result>(Bytes&)> convert,
    std::function<void(std::optional<Result>&)> done)
{
    // The path is captured as a value, so the job never touches the shared folders, and a later
    // setFolder does not redirect a load under way. A file that cannot be read skips convert and
    // answers with nothing.
    return workThen<std::optional<Result>>(
        [path = Files::systemPath(address), convert = std::move(convert)]() -> std::optional<Result> {
            auto file = readWholeFile(path);
            return file ? convert(*file) : std::nullopt;
        },
        std::move(done));
}

}

fs::path Files::systemPath(std::string_view address)
{
    const auto parsed = parseFileAddress(address);
    if (!parsed)
        return {};
    std::error_code error;
    // Links are resolved in the part of a path that exists and the rest is kept, so a file still
    // to be written gets a path too. The root is resolved in the same way; otherwise a root
    // reached through a link would not match its own files.
    const fs::path root = fs::weakly_canonical(folder(parsed->root), error);
    if (error || root.empty())
        return {};
    const fs::path path = parsed->path.empty() ? root : fs::weakly_canonical(root / parsed->path, error);
    // This must follow the resolving: a link in storage that points to /etc looks harmless by its
    // address and shows its target only now.
    return !error && isBelow(path, root) ? path : fs::path();
}

bool Files::exists(std::string_view address)
{
    const fs::path path = systemPath(address);
    std::error_code error;
    return !path.empty() && fs::exists(path, error);
}

std::optional<Bytes> Files::read(std::string_view address) { return readWholeFile(systemPath(address)); }

std::optional<String> Files::readText(std::string_view address)
{
    const auto bytes = read(address);
    return bytes ? std::optional(textFrom(*bytes)) : std::nullopt;
}

bool Files::write(std::string_view address, ByteView content)
{
    const auto parsed = parseFileAddress(address);
    // An empty path is the root itself, which can be neither overwritten nor, in remove, deleted.
    if (!parsed || parsed->root == FileRoot::Application || parsed->path.empty())
        return false;
    const fs::path path = systemPath(address);
    return !path.empty() && writeWholeFile(path, content);
}

bool Files::writeText(std::string_view address, std::string_view text)
{
    return write(address, bytesOf(text));
}

bool Files::remove(std::string_view address)
{
    const auto parsed = parseFileAddress(address);
    if (!parsed || parsed->root == FileRoot::Application || parsed->path.empty())
        return false;
    const fs::path path = systemPath(address);
    std::error_code error;
    // False as well when nothing was there or a folder still has content.
    return !path.empty() && fs::remove(path, error);
}

std::optional<std::vector<Files::Entry>> Files::list(std::string_view folderAddress)
{
    const fs::path folderPath = systemPath(folderAddress);
    std::error_code error;
    fs::directory_iterator file(folderPath, error);
    if (folderPath.empty() || error)
        return {};
    // systemPath has parsed the same address with success, so there is a value here.
    const FileAddress parent = *parseFileAddress(folderAddress);
    // "app:/ui" and "app:/ui/" both give "app:/ui/", while the root gives "app:/" without a second
    // slash.
    const String prefix = addressText(parent.root, parent.path.empty() ? "" : parent.path + "/");
    std::vector<Entry> entries;
    // A failed step turns the iterator into the end, so the loop stops and the entries found so
    // far are returned.
    for (; file != fs::directory_iterator(); file.increment(error)) {
        Entry entry;
        entry.name = file->path().filename().string();
        entry.address = prefix + entry.name;
        // A link out of the root is left out, since its address would be refused by every other
        // call.
        const bool leadsOut = file->is_symlink(error) && systemPath(entry.address).empty();
        if (leadsOut || isDraft(entry.name))
            continue;
        entry.isFolder = file->is_directory(error);
        entry.isHidden = entry.name.starts_with('.');
        if (file->is_regular_file(error))
            entry.size = file->file_size(error);
        entry.createdMs = createdMs(file->path());
        entries.push_back(std::move(entry));
    }
    std::sort(entries.begin(), entries.end(),
        [](const Entry& first, const Entry& second) { return first.name < second.name; });
    return entries;
}

uint64_t Files::freeSpace(FileRoot root)
{
    if (places().freeSpace)
        return *places().freeSpace;
    std::error_code error;
    fs::path path = folder(root);
    // The folder may not be made yet, and space can be asked only of an existing path, so this
    // climbs to the nearest parent that exists. It stops at "/", which has no relative part.
    while (!fs::exists(path, error) && path.has_relative_path())
        path = path.parent_path();
    const fs::space_info space = fs::space(path, error);
    return error ? 0 : space.available;
}

Ref<Cancelable> Files::loadBytes(std::string_view address, Callback<void(std::optional<Bytes>&)> done)
{
    return load<Bytes>(
        address, [](Bytes& file) { return std::optional(std::move(file)); }, std::move(done));
}

Ref<Cancelable> Files::loadText(std::string_view address, Callback<void(std::optional<String>&)> done)
{
    return load<String>(
        address, [](Bytes& file) { return std::optional(textFrom(file)); }, std::move(done));
}

void Files::setFolder(FileRoot root, const fs::path& folder)
{
    // Made absolute at once, so that a later change of the working directory does not move the
    // root.
    places().folders[root] = fs::absolute(folder);
}

fs::path Files::folder(FileRoot root)
{
    // The lookup adds an empty path for a root not yet known, and empty means "still to be found".
    // Once found, changes to the environment have no effect.
    fs::path& folder = places().folders[root];
    if (folder.empty())
        folder = usualFolder(root);
    return folder;
}

fs::path Files::privateFolder()
{
    // "/x/storage" gives "/x/storage-private". With the final "/" left on, the result would be
    // "/x/storage/-private", inside the storage folder and within reach of addresses.
    fs::path path = folder(FileRoot::Storage);
    if (!path.has_filename())
        path = path.parent_path(); // It was given with "/" at its end.
    return path += "-private";
}

void Files::setFreeSpace(std::optional<uint64_t> bytes) { places().freeSpace = bytes; }
