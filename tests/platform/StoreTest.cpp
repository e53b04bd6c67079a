/*
 * Checks that a store of named byte values on disk survives other copies, a blocked folder, damage
 * and the death of its process. Changes are made in memory first and reach the file on a loop
 * delivery, on flush() or when the program exits. Most tests therefore write through one Store and
 * read through a fresh one, which sees just what the file holds. Each test works in a folder of
 * its own, except the one for the shared instance.
 */
#include "platform/store/Store.h"
#include "KilledProcess.h"
#include "TestFolders.h"
#include "platform/app/Loop.h"
#include "platform/file/WholeFile.h"

#include <sys/stat.h>

using namespace testing;
namespace fs = std::filesystem;

namespace {

struct StoreTest : Test {
    TestFolders folders;
    const fs::path folder = folders.path() / "store";
    const fs::path file = folder / "store";

    static Bytes bytes(std::string_view text) { return { text.begin(), text.end() }; }
};

TEST_F(StoreTest, keepsEntriesAfterTheNextDelivery)
{
    Store store(folder);
    store.set("http://127.0.0.1|灯|session", bytesOf("token"));
    // An empty value is an entry of its own: it reads back as empty bytes, whereas a missing name
    // gives nullopt.
    store.set("empty", {});
    store.set("gone", bytesOf("x"));
    store.erase("gone");
    Loop::instance().deliver();

    const Store again(folder);
    EXPECT_EQ(again.get("http://127.0.0.1|灯|session"), bytes("token"));
    EXPECT_EQ(again.get("empty"), Bytes());
    EXPECT_EQ(again.get("gone"), std::nullopt);

    store.eraseAll();
    Loop::instance().deliver();
    EXPECT_EQ(Store(folder).get("empty"), std::nullopt);
}

TEST_F(StoreTest, copiesSideBySideKeepWhatTheOthersStored)
{
    // Both are opened before anything is written, so the second knows nothing of the first's
    // entries and has to merge them in when it flushes. For a name that both have set, the later
    // flush wins.
    Store first(folder), second(folder);
    first.set("first", bytesOf("1"));
    first.set("both", bytesOf("old"));
    EXPECT_TRUE(first.flush());
    second.set("second", bytesOf("2"));
    second.set("both", bytesOf("new"));
    EXPECT_TRUE(second.flush());
    const Store third(folder);
    EXPECT_EQ(third.get("first"), bytes("1"));
    EXPECT_EQ(third.get("second"), bytes("2"));

    // A copy goes on answering from memory until it is asked to refresh that name.
    EXPECT_EQ(first.get("both"), bytes("old"));
    first.refresh("both");
    EXPECT_EQ(first.get("both"), bytes("new"));
}

TEST_F(StoreTest, keepsWhatIsStoredOnceTheDiskTakesFiles)
{
    // A plain file stands where the folder should be, so the first flush fails. The change has to
    // stay pending, as the second flush is given nothing new.
    ASSERT_TRUE(writeWholeFile(folder, bytesOf("in the way")));
    Store store(folder);
    store.set("a", bytesOf("1"));
    EXPECT_FALSE(store.flush());
    fs::remove(folder);
    EXPECT_TRUE(store.flush());
    EXPECT_EQ(Store(folder).get("a"), bytes("1"));
}

TEST_F(StoreTest, onlyTheOwnerCanReadItAndNothingStandsInTheOpen)
{
    // The temporary is gone at the end of the statement, and by then the file is written without a
    // delivery.
    Store(folder).set("account", bytesOf("a password to be kept"));
    for (const char* name : { "store", "key" }) {
        struct stat status;
        ASSERT_EQ(::stat((folder / name).c_str(), &status), 0);
        EXPECT_EQ(status.st_mode & 0777, 0600u) << name;
    }
    const Bytes content = *readWholeFile(file);
    EXPECT_EQ(textOf(content).find("password"), String::npos);
    EXPECT_EQ(textOf(content).find("account"), String::npos);
}

TEST_F(StoreTest, aDamagedStoreIsKeptAsideAndANewOneBegins)
{
    const auto flipLastByte = [](Bytes& content) { content.back() ^= 1; };
    const auto cutOff = [](Bytes& content) { content.resize(content.size() / 2); };
    const auto empty = [](Bytes& content) { content.clear(); };
    for (const std::function<void(Bytes&)>& damage : { std::function<void(Bytes&)>(flipLastByte),
             std::function<void(Bytes&)>(cutOff), std::function<void(Bytes&)>(empty) }) {
        // Every round starts from a readable file, and the file set aside replaces that of the
        // round before, as it is compared with this round's content.
        Store(folder).set("a", bytesOf("1"));
        Bytes content = *readWholeFile(file);
        damage(content);
        ASSERT_TRUE(writeWholeFile(file, content));

        Store store(folder);
        EXPECT_EQ(store.get("a"), std::nullopt);
        EXPECT_EQ(readWholeFile(folder / "store.damaged"), content);
        store.set("b", bytesOf("2"));
        EXPECT_TRUE(store.flush());
        EXPECT_EQ(Store(folder).get("b"), bytes("2"));
    }
}

TEST_F(StoreTest, writesWhatChangedInTheLastMoment)
{
    // Runs in a child process and exits without a loop delivery. The parent first uses the
    // instance in this test afterwards, so it reads what the child wrote.
    const auto changeAndEnd = [] {
        Store::instance().set("last", bytesOf("change"));
        std::exit(0);
    };
    EXPECT_EXIT(changeAndEnd(), ExitedWithCode(0), "");
    EXPECT_EQ(Store::instance().get("last"), bytes("change"));
}

TEST_F(StoreTest, aKilledProcessLeavesTheOldContent)
{
    Store(folder).set("a", bytesOf("old"));
    const auto change = [&] {
        Store store(folder);
        // The value is larger than both limits below. The old content has to survive whole, so the
        // new one may not be written over it in place.
        store.set("a", Bytes(100'000));
        store.flush();
    };
    for (const rlim_t length : { 0, 50'000 }) {
        ASSERT_TRUE(isKilledWhileWriting(change, length));
        EXPECT_EQ(Store(folder).get("a"), bytes("old"));
    }
}

}
