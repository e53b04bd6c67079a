/*
 * Covers three tools for developers: the cleaner that turns loosely written configuration text
 * into JSON, the local store of hero bans and ready flags, and the export of a loaded
 * configuration as a file. The cleaner is checked by pairs of input and output, the store by
 * reading it through a second object, and the export by the files the test app recorded.
 */
#include "game/view/layer/effect/EffectTest.h"
#include "game/view/layer/single/SingleLocalStore.h"
#include "platform/value/ByteView.h"
#include "platform/value/Json.h"
#include "tests/game/GameTest.h"

using DeveloperTools = GameTest;

TEST_F(DeveloperTools, lenientTextBecomesStrictJson)
{
    // A leading key is split off and returned separately. Hexadecimal numbers become signed 32-bit
    // values: 0xFFFFFFFF is -1, and 0x123456789 keeps its low 32 bits, 591751049. Text that cannot
    // be read, such as a bare 0x or an unclosed unicode(, stays as it is.
    const struct {
        const char *text, *json, *key = "";
    } cases[] {
        { "\"20102\":'a b',", "\"ab\"", "20102" },
        { "{'a': [1, 2,], # why\n 'b': 0x10,}", R"({"a":[1,2],"b":16})" },
        { "[0xFFFFFFFF,0X80000000,0x123456789,0x]", "[-1,-2147483648,591751049,0x]" },
        { "{'c':'#ff0000'}", R"({"c":")" },
        { R"("k":[unicode("a\"b",'utf-8'),unicode('c','utf-8')],)", R"(["a\"b","c"])", "k" },
        { R"("k":unicode("<b c='#1'>x</b>",'utf-8'),)", R"("<b c='#1'>x</b>")", "k" },
        { R"("":1)", R"("":1)" },
        { R"("k":unicode("open\)", R"(unicode("open\)", "k" },
    };
    for (const auto& [text, json, key] : cases) {
        const auto cleaned = EffectTest::formateStr(text);
        EXPECT_EQ(cleaned.str, json);
        EXPECT_EQ(cleaned.key, key);
    }
}

TEST_F(DeveloperTools, bansAndReadyFlagsToggleAndOutliveThePlayer)
{
    SingleLocalStore store;
    // The result is the new state, so a second call for the same hero lifts the ban.
    EXPECT_TRUE(store.autoWarriorBan("A001"));
    EXPECT_FALSE(store.autoWarriorBan("A001"));
    store.autoWarriorBan("gone");
    for (const int type : { 2, 1, 4, 9 })
        store.setWarriorReady("A002", type);

    // Another player on another server must find the same entries, so they may depend on neither.
    user.uid = "2002";
    LocalStore::serverPrefix = "https://other.test|local";
    SingleLocalStore later;
    EXPECT_TRUE(later.checkWarriorBan("gone"));
    EXPECT_EQ(later.checkWarriorReady("A002", 1), 1);
    EXPECT_EQ(later.checkWarriorReady("A002", 3), 2);
    // A second setting of type 1 takes the flag off again.
    later.setWarriorReady("A002", 1);
    later.allWarriorBan(false);
    EXPECT_EQ(later.checkWarriorReady("A002", 1), 0);
    EXPECT_FALSE(later.checkWarriorBan("gone"));
}

TEST_F(DeveloperTools, theConfigurationIsOfferedAsAFileOnRequest)
{
    // Shows that loading the game saved no file by itself, so the one counted below comes from
    // isSave.
    EXPECT_TRUE(app.recorded.savedFiles.empty());
    game.isSave = true;
    game.applyConfig(Value::record({ { "cfg", *readJson(R"({"test_table": [1]})") } }));
    ASSERT_EQ(app.recorded.savedFiles.size(), 1u);
    EXPECT_EQ(app.recorded.savedFiles[0].defaultName, "config.dat");
    // Only the value under "cfg" is written, not the record around it.
    EXPECT_EQ(textOf(app.recorded.savedFiles[0].content), R"({"test_table":[1]})");
}
