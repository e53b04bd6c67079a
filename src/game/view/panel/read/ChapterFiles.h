#pragma once

#include "platform/net/Http.h"

#include <optional>

// Where the texts of the book come from: the game server, and the chapters kept in the storage folder.
namespace ChapterFiles {

constexpr size_t kMostCached = 30;

bool isSafeId(const String& id); // Only such an id may become part of a path or an address.
HttpRequest listRequest();
HttpRequest chapterRequest(const String& id);

std::optional<String> cached(const String& id);
[[nodiscard]] bool save(const String& id, std::string_view text);
void trim(); // The oldest go.

}
