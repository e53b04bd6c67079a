/*
 * Builds the requests for the chapter list and for single chapters, judges the replies, and keeps
 * chapters as files in one folder. A chapter's id becomes part of both the address and the file
 * name, so it has to pass isSafeId() first. Saving does not limit the folder; that takes a call of
 * trim().
 */
#include "game/view/panel/read/ChapterFiles.h"

#include "game/base/Shorthand.h"
#include "game/utils/FileUtil.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/file/Files.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr std::string_view kFolder = "read";
constexpr size_t kLargestFile = 1 << 20; // Bytes. A chapter is laid out whole, within one frame.

HttpRequest requestFor(const String& file)
{
    const String& server = gameModel().serverAddress;
    const bool isLocalNetwork = server.find("192.168") != String::npos;
    HttpRequest request;
    request.address = server + (isLocalNetwork ? "/static" : "") + "/book/" + file + ".txt";
    request.limit = kLargestFile;
    return request;
}

String pathOf(const String& id)
{
    // This states a precondition: with NDEBUG defined the assert is gone, so the id must have been
    // tested before.
    assert(ChapterFiles::isSafeId(id));
    return String(kFolder) + "/" + id + ".data";
}

}

bool ChapterFiles::isSafeId(const String& id)
{
    return !id.empty() && std::ranges::all_of(id, [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    });
}

// The server's file of this name holds the list of chapters, not the player's bookmarks.
HttpRequest ChapterFiles::listRequest() { return requestFor("bookmark"); }

HttpRequest ChapterFiles::chapterRequest(const String& id)
{
    assert(isSafeId(id));
    return requestFor(id);
}

std::optional<String> ChapterFiles::received(const HttpReply& reply)
{
    if (!reply.isOk || reply.text().starts_with('<'))
        return {};
    return validUtf8(reply.text());
}

std::optional<String> ChapterFiles::cached(const String& id) { return FileUtil::readString(pathOf(id)); }

bool ChapterFiles::save(const String& id, std::string_view text)
{
    // An empty result from saveFileToString() is taken as success.
    return FileUtil::saveFileToString(text, pathOf(id)).empty();
}

void ChapterFiles::trim()
{
    auto files = Files::list(String(Tools::APP_DIR_STORAGE) + String(kFolder));
    if (!files)
        return Tools::debug({ "出错了！！！ 找不到这个文件1！！！" });
    std::ranges::stable_sort(*files, {}, &Files::Entry::createdMs);
    // The oldest stand first after the sort: of 33 files, 0, 1 and 2 go. The limit is added on the
    // left because subtracting it from a smaller unsigned size would wrap around.
    for (size_t index = 0; index + kMostCached < files->size(); ++index)
        Files::remove((*files)[index].address);
}
