/*
 * Checks that saved settings are kept apart by key, that accounts are remembered without readable
 * passwords on disk, and that the word filter masks what its list names. LocalStore builds its
 * keys from a prefix and the current user, so these are set before the first write. The filter
 * works in three steps: load reads the list, decode makes it ready, and check masks a text.
 */
#include "game/utils/FilterManager.h"
#include "platform/file/Files.h"
#include "platform/store/Store.h"
#include "tests/game/GameTest.h"

#include <fstream>

TEST_F(GameTest, storeKeysTellPlayersServersAndTheDeviceApart)
{
    LocalStore::serverPrefix = "S|qz88";
    user.uid = "1234";
    user.zone = "5";
    // The flags choose the key. By default it holds prefix, uid, name and zone; false leaves
    // prefix and name; a further true leaves the bare name.
    LocalStore::setString("team1", "player");
    LocalStore::setString(LocalStore::LOGIN_ID, "server", false);
    LocalStore::setString(LocalStore::MUSIC, "device", false, true);
    const std::pair<const char*, const char*> cases[] { { "S|qz881234|team1|5", "player" },
        { "S|qz88session_key", "server" }, { "music", "device" } };
    for (const auto& [key, content] : cases)
        EXPECT_EQ(textOf(Store::instance().get(key).value_or(Bytes())), content) << key;
    user.uid = "99";
    EXPECT_EQ(LocalStore::getString("team1"), "");
    EXPECT_TRUE(LocalStore::getObject("team1").isNone());
}

TEST_F(GameTest, storeRemembersAccountsAndHidesTheirPasswords)
{
    const auto login = [](const char* id, const char* password) {
        LocalStore::setString(LocalStore::LOGIN_ID, id, false);
        LocalStore::setString(LocalStore::LOGIN_PWD, password, false);
        LocalStore::setListUID(id);
        LocalStore::setListPWD(id, password);
    };
    EXPECT_EQ(LocalStore::getListUID().toText(), "");
    EXPECT_TRUE(LocalStore::getListPWD().isRecord());
    LocalStore::clear();
    login("A", "lantern-oil");
    EXPECT_EQ(LocalStore::getListUID().toText(), "A");
    login("B", "second-word");
    // Logging in again neither adds A twice nor moves it behind B.
    login("A", "lantern-oil");
    EXPECT_EQ(LocalStore::getListUID().toText(), "A,B");
    EXPECT_EQ(LocalStore::getListPWDvalue("B"), "second-word");
    EXPECT_TRUE(LocalStore::getListPWDvalue("C").isNone());

    // The search below reads what is on disk, so the store is flushed first. Counting the files
    // keeps the test from passing on an empty folder.
    ASSERT_TRUE(Store::instance().flush());
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Files::privateFolder())) {
        if (!entry.is_regular_file())
            continue;
        ++files;
        std::ifstream stream(entry.path(), std::ios::binary);
        const String content(std::istreambuf_iterator<char>(stream), {});
        EXPECT_EQ(content.find("lantern-oil"), String::npos);
    }
    EXPECT_GT(files, 0);
}

TEST_F(GameTest, filterMasksTheShortestWordAtEachPlace)
{
    const struct {
        // A word of seven characters is masked and one of eight is passed over. After a hit the
        // search goes on behind it, so in xyz the word yz is no longer found. Stars count UTF-16
        // units: two for 😀, one for 灯.
        const char *words, *text, *masked;
    } cases[] {
        { "xy\nxyz\nxy", "axyzb", "a**zb" },
        { "xy", "xyxy", "****" },
        { "xy\nyz", "xyz", "**z" },
        { "灯\n\n", "灯灯笼", "**笼" },
        { "abcdefgh", "abcdefgh", "abcdefgh" },
        { "abcdefg", "Xabcdefgh", "X*******h" },
        { "xy\r", "xy", "xy" },
        { "😀", "a😀b", "a**b" },
    };
    for (const auto& each : cases) {
        const auto filter = make<FilterManager>();
        // The temporary stream closes at the end of this statement, so the list is complete on
        // disk before load starts.
        std::ofstream(Files::folder(FileRoot::Application) / "words.json") << each.words;
        bool isLoaded = false;
        filter->load("/words.json", [&] { isLoaded = true; });
        app.runUntil([&] { return isLoaded; });
        EXPECT_EQ(filter->check(each.text), each.text);
        filter->decode();
        EXPECT_EQ(filter->check(each.text), each.masked);
    }
}

TEST_F(GameTest, filterLetsLoadingGoOnWithoutItsList)
{
    const auto filter = make<FilterManager>();
    bool isLoaded = false;
    filter->load("/missing.json", [&] { isLoaded = true; });
    // The callback must come for a missing file, too, or whoever waits for it would wait forever.
    EXPECT_TRUE(app.runUntil([&] { return isLoaded; }));
    filter->decode();
    EXPECT_EQ(filter->check("灯"), "灯");
}
