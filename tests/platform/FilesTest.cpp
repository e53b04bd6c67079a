/*
 * Checks reading, writing, listing and loading files by address, inside folders made for each
 * test. "app-storage:" leads to the folder "storage" and can be written, while "app:" leads to
 * "app" and refuses writing. Plain calls answer at once; loads answer through callbacks that run
 * only when the loop delivers them, which is what deliverAll() is for.
 */
#include "platform/file/Files.h"
#include "KilledProcess.h"
#include "TestFolders.h"
#include "platform/app/Loop.h"
#include "platform/display/ImageFile.h"
#include "platform/file/WholeFile.h"

#include <fstream>

using namespace testing;
namespace fs = std::filesystem;

namespace {

struct FilesTest : Test {
    TestFolders folders;

    // Waits for the loads under way, then runs their callbacks on this thread. A failed ASSERT
    // leaves only this helper, not the test that called it.
    static void deliverAll()
    {
        ASSERT_TRUE(Loop::instance().settle(10'000));
        Loop::instance().deliver();
    }
    static Bytes bytes(std::string_view text) { return { text.begin(), text.end() }; }
};

TEST_F(FilesTest, keepsWhatWasWritten)
{
    EXPECT_FALSE(Files::read("app-storage:/books/1/a.txt"));
    // Writing creates the missing folders on the way. The three leading bytes are a UTF-8 byte
    // order mark, which readText() drops.
    ASSERT_TRUE(Files::writeText("app-storage:/books/1/a.txt", "\xEF\xBB\xBF灯城"));
    EXPECT_TRUE(Files::exists("app-storage:/books/1"));
    EXPECT_EQ(Files::readText("app-storage:/books/1/a.txt"), "灯城");
    ASSERT_TRUE(Files::writeText("app-storage:/books/1/a.txt", "x"));
    EXPECT_EQ(Files::read("app-storage:/books/1/a.txt"), bytes("x"));
    EXPECT_TRUE(Files::remove("app-storage:/books/1/a.txt"));
    EXPECT_FALSE(Files::exists("app-storage:/books/1/a.txt"));
}

TEST_F(FilesTest, refusesPathsThatLeaveTheirRoot)
{
    std::ofstream(folders.path() / "secret") << "s";
    fs::create_symlink("..", folders.path() / "storage/up");
    fs::create_symlink("../secret", folders.path() / "storage/link");
    fs::create_symlink("../new", folders.path() / "storage/dangling");
    // The length is given because the text would otherwise end at the NUL: 13 characters of scheme
    // and slash, then a, NUL and b make 16.
    const String withNul("app-storage:/a\0b", 16);
    for (const String& address : { String("app-storage:/../secret"), String("app-storage://etc/hostname"),
             String("app-storage:/a\\b"), withNul, String("/etc/hostname"), String("app-storage:/up/secret"),
             String("app-storage:/link"), String("file:/etc/hostname"), String("app-storage:/"), String() }) {
        EXPECT_FALSE(Files::read(address)) << address;
        EXPECT_FALSE(Files::writeText(address, "!")) << address;
        EXPECT_FALSE(Files::remove(address)) << address;
    }
    (void)Files::writeText("app-storage:/dangling", "!");
    // Whether the write through the dangling link succeeds is left open; what matters is that
    // nothing appears outside the storage folder.
    EXPECT_FALSE(fs::exists(folders.path() / "new"));
    EXPECT_EQ(readWholeFile(folders.path() / "secret"), bytes("s"));
    EXPECT_FALSE(Files::writeText("app:/a", "!"));
    const auto list = Files::list("app-storage:/");
    for (const auto& entry : *list)
        EXPECT_THAT(entry.name, Not(AnyOf("up", "link")));
}

TEST_F(FilesTest, listsAFolder)
{
    fs::create_directories(folders.path() / "app/assets/ui");
    std::ofstream(folders.path() / "app/assets/50% off.txt") << "12345";
    std::ofstream(folders.path() / "app/assets/.hidden") << "";
    const auto list = Files::list("app:/assets/");
    ASSERT_TRUE(list);
    ASSERT_EQ(list->size(), 3u);
    EXPECT_TRUE((*list)[0].isHidden);
    EXPECT_EQ((*list)[1].address, "app:/assets/50% off.txt");
    EXPECT_EQ((*list)[1].size, 5u);
    // Shows that the time is in milliseconds since 1970; in seconds it would be a thousand times
    // smaller.
    EXPECT_GT((*list)[1].createdMs, 1.6e12);
    EXPECT_TRUE((*list)[2].isFolder);
    EXPECT_FALSE(Files::list("app:/nothing"));
}

TEST_F(FilesTest, aKilledWriterLeavesTheOldFile)
{
    const Bytes old(300'000, 'a'), fresh(300'000, 'b');
    ASSERT_TRUE(Files::write("app-storage:/a", old));
    // The writer is stopped before the first byte, after one, and after two thirds of the 300,000.
    // The old content must remain whole each time, so a write may not touch the file until the new
    // one is complete.
    for (const rlim_t length : { 0, 1, 200'000 }) {
        ASSERT_TRUE(isKilledWhileWriting([&] { (void)Files::write("app-storage:/a", fresh); }, length));
        EXPECT_EQ(Files::read("app-storage:/a"), old);
        EXPECT_EQ(Files::list("app-storage:/")->size(), 1u);
    }
    ASSERT_TRUE(Files::write("app-storage:/a", fresh));
    EXPECT_EQ(Files::read("app-storage:/a"), fresh);
    EXPECT_EQ(Files::list("app-storage:/")->size(), 1u); // Nothing is left of the attempts.
}

TEST_F(FilesTest, eachLoadAnswersOnceFromTheLoop)
{
    ASSERT_TRUE(Files::writeText("app-storage:/a", "灯"));
    std::vector<String> answers;
    const auto note = [&](std::optional<String>& text) { answers.push_back(text ? *text : "none"); };
    Files::loadText("app-storage:/a", note);
    Files::loadText("app-storage:/missing", note);
    Files::loadText("app-storage:/../a", note);
    Files::loadText("app-storage:/a", note)->cancel();
    // Even the refused address is not answered from within loadText(), so callers can rely on
    // their callback running later.
    EXPECT_TRUE(answers.empty());
    deliverAll();
    EXPECT_THAT(answers, UnorderedElementsAre("灯", "none", "none"));

    ASSERT_TRUE(Files::write("app-storage:/a.png", encodePng(Bitmap(7, 5))));
    std::vector<int> widths;
    const auto noteWidth = [&](auto bitmap) { widths.push_back(bitmap ? bitmap->width() : 0); };
    Files::loadImage("app-storage:/a.png", noteWidth);
    Files::loadImage("app-storage:/a", noteWidth);
    deliverAll();
    EXPECT_THAT(widths, UnorderedElementsAre(7, 0));
}

}
