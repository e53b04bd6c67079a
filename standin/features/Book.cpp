/*
 * Keeps up to five bookmarks in the attributes as pairs of chapter id and title, refusing an empty
 * id, a sixth mark and a second one for the same chapter.
 */
#include "standin/Feature.h"

// The reader's bookmarks. The book itself is a folder of pages/.
namespace {

constexpr int kMostBookmarks = 5;

Value bookmarksOf(Player& player)
{
    // Anything but a list is replaced by an empty one, so callers can count and push without a
    // check.
    if (!player.attrs()["bookmark"].isList())
        player.attrs().set("bookmark", Value::list());
    return player.attrs()["bookmark"];
}

Value addBookmark(Player& player, const Value& params)
{
    const Value bookmarks = bookmarksOf(player);
    const String id = params["cid"].toText();
    if (id.empty())
        throw Refusal { kOwnText, "书里没有这一章。" };
    if (bookmarks.size() >= kMostBookmarks)
        throw Refusal { kOwnText, "书签已经用完了。" };
    for (const Value& pair : bookmarks.items())
        if (pair[0] == id)
            throw Refusal { kOwnText, "这一章已经夹着书签了。" };
    bookmarks.push(Value::list({ id, params["chapter"].toText() }));
    return Value::record();
}

Value deleteBookmark(Player& player, const Value& params)
{
    // Marks are deleted by position, so those behind the deleted one move up.
    if (!bookmarksOf(player).erase(params["_index"]))
        throw Refusal { kOwnText, "这枚书签已经不在了。" };
    return Value::record();
}

void grow(Player& player) { bookmarksOf(player).push(Value::list({ "10000001", "第一章　借火的人" })); }

const Feature kBook {
    {
        { "user.add_bookmark", addBookmark },
        { "user.del_bookmark", deleteBookmark },
    },
    { .grow = grow },
};

}
