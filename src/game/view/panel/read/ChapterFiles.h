#pragma once

#include "platform/net/Http.h"

#include <optional>

// Where the texts of the book come from: the game server, and the chapters kept in the storage folder.
namespace ChapterFiles {

constexpr size_t kMostCached = 30;

bool isSafeId(const String& id); // Only such an id may become part of a path or an address.
HttpRequest listRequest();
HttpRequest chapterRequest(const String& id);

// None after a failure, and for a web page in the file's place: the login of a hotel's network.
std::optional<String> received(const HttpReply& reply);

std::optional<String> cached(const String& id);
[[nodiscard]] bool save(const String& id, std::string_view text);
void trim(); // The oldest go.

}
