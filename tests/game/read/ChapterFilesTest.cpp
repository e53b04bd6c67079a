/*
 * Checks the chapter list of the reader and the cache of its texts. Parsed lines go into a
 * Catalog, which answers by id and by index; requests build their address from game.serverAddress;
 * saved chapters become .data files under app-storage:/read, which trim cuts back to kMostCached.
 */
#include "game/view/panel/read/ChapterFiles.h"

#include "game/view/panel/read/Catalog.h"
#include "platform/file/Files.h"
#include "tests/game/GameTest.h"

using Chapters = GameTest;

TEST_F(Chapters, theNewestStandsFirstAndTheOthersAtTheirNumber)
{
    const auto catalog = make<Catalog>();
    // Dashes drop out of the id, so 100--0-0003 becomes 10000003. The last valid line goes to
    // index 0, a carriage return and a third field stay out of the title, and a line without
    // separators is dropped.
    catalog->setData(Catalog::parse("100--0-0001||甲||x\n100--0-0002||乙\r\n100--0-0003||丙\nshort\n\n"));
    EXPECT_EQ(catalog->count(), 3);
    for (const auto& [id, index, title] :
        { std::tuple("10000003", 0, "丙"), { "10000001", 1, "甲" }, { "10000002", 2, "乙" } }) {
        EXPECT_EQ(catalog->getIndexById(id), index);
        EXPECT_EQ(catalog->getIdByIndex(index), id);
        EXPECT_EQ(catalog->getChapterByIndex(index), title);
    }
    EXPECT_EQ(catalog->getIndexById("nonsense"), 0);
    EXPECT_TRUE(Catalog::parse("一二三四五六七八九十一\n").isEmpty());
}

TEST_F(Chapters, aServerOfTheLocalNetworkKeepsThemUnderStatic)
{
    game.serverAddress = "http://192.168.1.7";
    EXPECT_EQ(ChapterFiles::listRequest().address, "http://192.168.1.7/static/book/bookmark.txt");
    game.serverAddress = "https://lanternward.test";
    EXPECT_EQ(ChapterFiles::chapterRequest("1a").address, "https://lanternward.test/book/1a.txt");
}

TEST_F(Chapters, theOldestLeavesAFullCache)
{
    const auto createdMs = [](const char* name) {
        const auto files = Files::list("app-storage:/read").value();
        return std::ranges::find(files, name, &Files::Entry::name)->createdMs;
    };
    ChapterFiles::trim(); // Without a folder.
    ASSERT_TRUE(ChapterFiles::save("oldest", "灯"));
    // Equal stamps would leave open which file is the oldest, so "0" is saved again until it is
    // strictly later.
    do // The file system's clock is coarse.
        ASSERT_TRUE(ChapterFiles::save("0", "灯"));
    while (createdMs("0.data") <= createdMs("oldest.data"));
    // Two files exist already, so only the last round goes one over the limit; until then "oldest"
    // must survive each trim.
    for (size_t number = 1; number < ChapterFiles::kMostCached; ++number) {
        EXPECT_TRUE(ChapterFiles::cached("oldest"));
        ASSERT_TRUE(ChapterFiles::save(std::to_string(number), "灯"));
        ChapterFiles::trim();
    }
    EXPECT_FALSE(ChapterFiles::cached("oldest"));
    EXPECT_EQ(Files::list("app-storage:/read")->size(), ChapterFiles::kMostCached);
}
