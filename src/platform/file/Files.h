#pragma once

#include "platform/display/Bitmap.h"
#include "platform/file/FilePath.h"
#include "platform/value/ByteView.h"
#include "platform/value/Scope.h"

#include <filesystem>
#include <optional>

// Files by address: "app:/" is read only, "app-storage:/" is ours to write, "desktop:/" is the player's
// desktop. A path that is absolute, holds "..", "\" or NUL, or leaves its root through a link is refused
// before anything is touched; refused and missing read the same.
namespace Files {

struct Entry {
    String name;
    String address;
    bool isFolder = false;
    bool isHidden = false;
    uint64_t size = 0;
    double createdMs = 0; // Since 1970; the time of the last change where the system keeps no other.
};

bool exists(std::string_view address);
[[nodiscard]] std::optional<Bytes> read(std::string_view address);
[[nodiscard]] std::optional<String> readText(
    std::string_view address); // Without a byte-order mark, valid UTF-8.
// Replaces the whole content and makes missing folders. A process killed meanwhile leaves the old file or the
// new one.
[[nodiscard]] bool write(std::string_view address, ByteView content);
[[nodiscard]] bool writeText(std::string_view address, std::string_view text);
bool remove(std::string_view address); // A file or an empty folder.
// Sorted by name; empty for a missing folder.
std::optional<std::vector<Entry>> list(std::string_view folderAddress);
uint64_t freeSpace(FileRoot root); // Bytes.

// Exactly one answer, success or failure, and none after cancelling. The callee may move the content out.
Ref<Cancelable> loadBytes(std::string_view address, Callback<void(std::optional<Bytes>&)> done);
Ref<Cancelable> loadText(std::string_view address, Callback<void(std::optional<String>&)> done);
Ref<Cancelable> loadImage(
    std::string_view address, Callback<void(Ref<Bitmap>)> done); // png, jpg; null on failure.

// Asks the player where to save; returns at once.
void saveWithDialog(const String& defaultName, Bytes content);

// Folders behind the roots. Unless set they come from LANTERNWARD_APP, LANTERNWARD_DATA and
// LANTERNWARD_DESKTOP, else the program's own folder, the user's data folder and the user's desktop.
void setFolder(FileRoot root, const std::filesystem::path& folder);
std::filesystem::path folder(FileRoot root);
// The system's path behind an address; empty when refused. For libraries that open files by themselves.
std::filesystem::path systemPath(std::string_view address);
// What no address reaches, such as the encrypted store: a folder beside the storage folder.
std::filesystem::path privateFolder();

void setFreeSpace(std::optional<uint64_t> bytes); // For tests; none asks the system again.

}
