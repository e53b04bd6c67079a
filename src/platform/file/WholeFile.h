#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Value.h"

#include <filesystem>
#include <optional>

// Whole files by the system's own path. Any thread may call these.

// Empty for what is missing, unreadable or no plain file.
[[nodiscard]] std::optional<Bytes> readWholeFile(const std::filesystem::path& path);

enum class FileAccess { Everybody, OwnerOnly };
// Writes beside the file, then renames: whoever is killed or runs out of disk meanwhile leaves the old
// content.
[[nodiscard]] bool writeWholeFile(
    const std::filesystem::path& path, ByteView content, FileAccess access = FileAccess::Everybody);
// What a killed writer left behind; the next write of that file takes it over.
bool isDraft(std::string_view fileName);
