#pragma once

#include <optional>
#include <string>
#include <string_view>

// The places that files are read from and written to.
enum class FileRoot {
    Application, // "app:/", read only.
    Storage, // "app-storage:/"
    Desktop, // "desktop:/"
};

struct FileAddress {
    FileRoot root;
    std::string path; // Below the root, names with "/" between; empty is the root itself.
};

// Empty for an unknown root and for a path that could leave it: absolute, or with "..", "\" or NUL.
std::optional<FileAddress> parseFileAddress(std::string_view address);
std::string addressText(FileRoot root, std::string_view path);

// "app:/assets/ui/bag.png?3" gives "bag"; the extension is "png", in lower case.
std::string assetName(std::string_view address);
std::string fileExtension(std::string_view address);
