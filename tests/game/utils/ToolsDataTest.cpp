/*
 * Checks the helpers that merge tables, pick at random and name items, then the seeded battle
 * numbers and the input patterns. Records and lists are shared handles: merging into an existing
 * one changes it in place and returns it, so the tests can look at the parts they kept. Where
 * draws are random, chances supplies them in order. Random keeps its seeds in static fields, which
 * its test sets first.
 */
#include "game/utils/Config.h"
#include "game/utils/Random.h"
#include "game/utils/Tools.h"
#include "tests/game/GameTest.h"

TEST(ToolsMerge, mergesNumbersByTheirRule)
{
    const struct {
        // A rate of 0.5 adds that share of the new number: 1 + 5 * 0.5 is 3.5. A rate of 0
        // replaces. A missing number counts as 0, so kKeepSmaller makes b 0; with mustExist b is
        // not added.
        double rate;
        bool mustExist;
        Value a, b;
    } cases[] {
        { Tools::kKeepLarger, false, 5, 2 },
        { Tools::kKeepSmaller, false, 1, 0 },
        { 0.5, false, 3.5, 1 },
        { 0, false, 5, 2 },
        { 0, true, 5, {} },
    };
    for (const auto& each : cases) {
        const Value source = Value::record({ { "a", 1 } });
        const Value merged
            = Tools::coverObj(source, Value::record({ { "a", 5 }, { "b", 2 } }), each.rate, each.mustExist);
        EXPECT_TRUE(merged.isSame(source));
        EXPECT_EQ(merged["a"], each.a);
        EXPECT_EQ(merged["b"], each.b);
    }
}

TEST(ToolsMerge, goesIntoRecordsAndLists)
{
    const Value inner = Value::record({ { "x", 1 }, { "y", "old" } });
    const Value source
        = Value::record({ { "inner", inner }, { "gone", 3 }, { "flag", true }, { "number", 4 } });
    // The text del removes a key. A null does not overwrite flag, yet it creates the key none,
    // which was absent.
    const Value patch = Value::record({ { "inner", Value::record({ { "y", "new" } }) }, { "gone", "del" },
        { "flag", nullptr }, { "none", nullptr }, { "list", Value::list({ 1, 2 }) },
        { "number", Value::record({ { "z", 1 } }) } });
    Tools::coverObj(source, patch);
    EXPECT_EQ(Tools::toString(inner), "{\n\tx:1,\n\ty:\"new\"\n}");
    EXPECT_FALSE(source.has("gone"));
    EXPECT_EQ(source["flag"], true);
    EXPECT_TRUE(source.has("none") && source["none"].isNone());
    EXPECT_EQ(source["list"].size(), 2);
    // A list is copied in, so later changes to the merged table cannot reach the patch.
    EXPECT_FALSE(source["list"].isSame(patch["list"]));
    EXPECT_EQ(source["number"]["z"], 1);

    EXPECT_TRUE(Tools::coverObj({}, {}).isNone());
    EXPECT_EQ(Tools::coverObj({}, Value::record({ { "a", 1.26 } }), 1, false, 1)["a"].textView(), "1.3");
    patch.set("inner", patch); // A hostile table ends, too.
    Tools::coverObj({}, patch);
    // The patch holds itself, and emptying it ends that circle before the handle goes.
    patch.clear();
}

TEST(ToolsData, joinsAndCounts)
{
    const Value shared = Value::record();
    const Value list = Value::list({ 1, "a", shared });
    // 1.0 equals 1 and shared is the same record, so both are skipped. The new empty record is
    // added, since records are told apart by identity.
    EXPECT_TRUE(Tools::coverArray(list, Value::list({ 1.0, "b", shared, Value::record() })).isSame(list));
    EXPECT_EQ(list.size(), 5);
    // Keys are compared as numbers, where 10 beats 9, and x does not count.
    EXPECT_EQ(Tools::getMaxKeyFromObject(Value::record({ { "9", 0 }, { "10", 0 }, { "x", 0 } })), "10");
    EXPECT_EQ(Tools::getMaxKeyFromObject(Value::record()), "0");
    EXPECT_EQ(Tools::ObjectToArray(Value::record({ { "a", 1 }, { "b", 2 } }), true).toText(), "1,2");
    EXPECT_TRUE(Tools::checkIPad(768, 1024) && Tools::checkIPad(2048, 1536) && !Tools::checkIPad(640, 960));
    // These sizes fit 16 plus 8 for every begun 640 of width: 641 begins the second, which makes
    // 32.
    const std::pair<double, int> fonts[] { { 640, 24 }, { 641, 32 }, { 1280, 32 }, { 1920, 40 } };
    for (const auto& [width, size] : fonts)
        EXPECT_EQ(Tools::checkFontSize(width, 4000), size);
}

TEST_F(GameTest, picksAtRandomWithinTheBounds)
{
    // Five numbers share the range from 0 to 1, so a draw of 0.2 picks the second, and one just
    // below 1 still picks 2, not 3.
    chances = { 0, 0.2, 0.4, 0.6, 0.9999999 };
    for (const int expected : { -2, -1, 0, 1, 2 })
        EXPECT_EQ(Tools::getRandom(-2, 2), expected);
    chances = { 0, 0.9999999 };
    EXPECT_EQ(Tools::getRandom(7, 3), 3);
    EXPECT_EQ(Tools::getRandom(7, 3), 7);
    EXPECT_EQ(Tools::getRandom(5, 5), 5);
    EXPECT_EQ(Tools::getRandomElement(Value::record({ { "a", 1 }, { "b", 2 } }), true), 2);
    EXPECT_TRUE(Tools::getRandomElement(Value::list()).isNone());
    const Value list = Value::list({ 1, 2, 3, 4 });
    EXPECT_EQ(Tools::randomArray(list).size(), 4);
    EXPECT_TRUE(list.holds(1) && list.holds(2) && list.holds(3) && list.holds(4));
}

TEST_F(GameTest, namesCurrenciesAndItems)
{
    const struct {
        const char *id, *smallIcon, *icon;
        int order;
    } cases[] {
        { "soul", "ui_bg_icon_0007", "ui_bg_item_0004", 3 },
        { "score", "ui_bg_task_0021", "ui_bg_task_0021", 4 },
        { "vip_lv", "ui_bg_vip", "ui_bg_task_0020", 4 },
        { "A100", "", "", 5 },
        { "EQ1100", "", "", 6 },
        { "I4200", "", "", 9 },
        { "what", "", "", 4 },
    };
    for (const auto& each : cases) {
        EXPECT_EQ(Tools::getCostTypeRes(each.id), each.smallIcon);
        EXPECT_EQ(Tools::getCostTypeRes(each.id, false), each.icon);
        EXPECT_EQ(Tools::getCostIndex(each.id), each.order) << each.id;
    }
    EXPECT_EQ(Tools::getName("A900"), "守灯少年");
    EXPECT_EQ(Tools::getName("EQ1100"), "旧街短刀");
    EXPECT_EQ(Tools::getName("god_wash"), game.cfg_Consumables["I4608"]["name"].toText());
    EXPECT_EQ(Tools::getName("A000") + Tools::getName("what"), "");
    EXPECT_EQ(Tools::getName("gold"), Tools::getLanguageStr(20102));
    EXPECT_EQ(Tools::formatWarriorId("user"), "A900");
    user.leader = "A910";
    EXPECT_EQ(Tools::formatWarriorId("user"), "A910");
}

TEST(Random, givesTheSameBattleForTheSameSeed)
{
    // Both seeds start alike, so getRandom2 repeats the first 786 from its own seed. It does not
    // raise seedNum, which stays at 5.
    Random::seed = Random::seed2 = 82684;
    Random::seedNum = 0;
    for (const int expected : { 786, 570, 48, 879, 91 })
        EXPECT_EQ(Random::getRandom(), expected);
    EXPECT_EQ(Random::seed, 156091);
    EXPECT_EQ(Random::getRandom2(), 786);
    EXPECT_EQ(Random::seedNum, 5);
    const std::pair<int32_t, int32_t> steps[] { { 239640, 220119 }, { -1000, -175250 } };
    for (const auto& [before, after] : steps) {
        Random::seed = before;
        // A range of 0 still moves the seed on, so such a call cannot be dropped without changing
        // the numbers that follow.
        EXPECT_EQ(Random::getRandom(0), 0);
        EXPECT_EQ(Random::seed, after);
    }
}

TEST(Config, patternsTellNamesApart)
{
    const struct {
        Pattern pattern;
        // REGEX_PWD matches the texts with a symbol and not the one of plain letters and digits,
        // so a match reports a symbol found. REGEX_TEL must cover the whole text: ten or twelve
        // digits fail.
        const char* text;
        bool matches;
    } cases[] {
        { Config::REGEX_TEL, "13800000000", true },
        { Config::REGEX_TEL, "1380000000", false },
        { Config::REGEX_TEL, "138000000001", false },
        { Config::REGEX_TEL, "+1380000000", false },
        { Config::REGEX_MAIL, ".ab@lamp.example", false },
        { Config::REGEX_MAIL, "ab.c@lamp.example", true },
        { Config::REGEX_MAIL, "a@lamp.example", false },
        { Config::REGEX_MAIL, "ab@old-town.example", false },
        { Config::REGEX_MAIL, "ab@a.b.c.d", false },
        { Config::REGEX_PWD, "abc123", false },
        { Config::REGEX_PWD, "abc$1", true },
        { Config::REGEX_PWD, "ab\\c", true },
        { Config::REGEX_PWD, "ab|c", true },
        { Config::REGEX_PWD, "ab]c", true },
        { Config::REGEX_PWD, "ab`c", true },
    };
    for (const auto& each : cases)
        EXPECT_EQ(each.pattern.matches(each.text), each.matches) << each.text;
    // A very long text without @ has to be refused without exhausting the stack.
    EXPECT_FALSE(Config::REGEX_MAIL.matches(String(5'000'000, 'a')));
}
