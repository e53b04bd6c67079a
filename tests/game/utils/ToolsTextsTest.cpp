/*
 * Checks the helpers that look up, fill, wrap, colour and measure texts, and those that write
 * durations, dates and numbers. Lookups try returnMsg first and strings second, with the overrides
 * ahead of them when isTest is on; the text found then has its @ placeholders filled. The fixture
 * supplies both tables, including the unit words for the time helpers. Widths are counted in wide
 * characters, of which a Latin letter takes half.
 */
#include "game/manager/EffectManager.h"
#include "game/utils/TestOverrides.h"
#include "game/utils/Tools.h"
#include "platform/app/Clock.h"
#include "tests/game/GameTest.h"

namespace {

class ToolsTexts : public GameTest {
protected:
    ToolsTexts()
    {
        // An empty text counts as found, so id 2 gives nothing, while the null at 3 sends the
        // lookup on to strings.
        game.returnMsg = Value::record({ { "1", "@0/@1" }, { "2", "" }, { "3", nullptr }, { "20035", "天" },
            { "20036", "时" }, { "20037", "分" }, { "20038", "秒" }, { "35109", "@0年" }, { "35110", "@0月" },
            { "35111", "@0日" }, { "35112", "@0点" } });
        game.strings = Value::record({ { "0", "请检查您的网络" }, { "3", "旧文本" } });
    }
};

String repeated(std::string_view part, int count)
{
    String text;
    while (count-- > 0)
        text += part;
    return text;
}

}

TEST_F(ToolsTexts, findsTextsInTheirOrderAndFillsThem)
{
    EXPECT_EQ(Tools::getLanguageStr(1, { 3, "a" }), "3/a");
    EXPECT_EQ(Tools::getLanguageStr("1", { 3 }), "3/@1");
    // A null argument leaves @0 standing, just as a missing one does.
    EXPECT_EQ(Tools::getLanguageStr(1, { nullptr, 0.5 }), "@0/0.5");
    EXPECT_EQ(Tools::getLanguageStr(2), "");
    EXPECT_EQ(Tools::getLanguageStr(3), "旧文本");
    EXPECT_EQ(Tools::getLanguageStr(0), "请检查您的网络");

    TestOverrides::set(TestOverrides::Texts, 2, Value::record({ { "1", "改过的@0" } }));
    EXPECT_EQ(Tools::getLanguageStr(1, { 3 }), "3/@1");
    game.isTest = true;
    EXPECT_EQ(Tools::getLanguageStr(1, { 3 }), "改过的3");
    // Overrides are shared by the whole program and would otherwise reach the tests that follow.
    TestOverrides::set(TestOverrides::Texts, 2, {});
}

TEST_F(ToolsTexts, showsAMissingTextWithItsIdAndOneNoticeForEachCall)
{
    const auto& notices = EffectManager::instance().notices();
    // Notices gather in a shared manager, so the test counts from what is already there.
    const size_t before = notices.size();
    EXPECT_EQ(Tools::getLanguageStr("test_9", { 1 }), "文本编号 test_9");
    ASSERT_EQ(notices.size(), before + 1);
    EXPECT_EQ(notices.back().info, "文本编号 test_9 缺失！");
    Tools::getLanguageStr("test_9");
    EXPECT_EQ(notices.size(), before + 2);
}

TEST_F(ToolsTexts, fillsPlaceholdersOneAfterTheOther)
{
    // @1 is also found at the start of @10, which leaves b0.
    EXPECT_EQ(Tools::replaceString("@10 @1", Value::list({ "@1", "b" })), "b0 b");
    // Colour 0 adds no FONT tag, and leading zeros of a colour are not written.
    EXPECT_EQ(
        Tools::subReplaceColorArr("<0>送给<1>", Value::list({ "甲", "乙" }), Value::list({ 0x030205, 0 })),
        "<FONT COLOR='#30205'>甲</FONT>送给乙");

    const Value inner = Value::record({ { "hp", 7 } });
    const Value skill = Value::record({ { "ap00", 20 }, { "hp", inner },
        { "lhp", Value::record({ { "ap", 0.5 } }) }, { "steps", Value::list({ 4, 5 }) } });
    // The value of hp is itself a record, so the same name is looked up in it again, giving 7. A
    // colon goes one level down, and an unknown name writes null.
    EXPECT_EQ(
        Tools::formatString("@ap00@点，@hp@，@lhp:ap@，@steps:1@，@ap@", skill), "20点，7，0.5，5，null");
    // Names lie between pairs of @. The third @ is never closed and yields an empty name.
    EXPECT_EQ(Tools::getStringMsgs("a@b@c@d"), (std::vector<String> { "b", "" }));

    inner.set("hp", inner); // A hostile table.
    EXPECT_TRUE(Tools::getValueByObject("hp", skill).isNone());
    inner.clear();
}

TEST_F(ToolsTexts, wrapsByDisplayWidth)
{
    const struct {
        // At the limit of 21, a line holds 21 wide characters or 42 letters. Round brackets take
        // no width here. A limit below 1 works as 1.
        String text, wrapped;
        int lineMax = 21;
    } cases[] {
        { repeated("灯", 22), repeated("灯", 21) + "\n灯" },
        { repeated("a", 43), repeated("a", 42) + "\na" },
        { "(" + repeated("灯", 21) + ")", "(" + repeated("灯", 21) + ")" },
        { repeated("灯", 21) + "\n灯", repeated("灯", 21) + "\n\n灯" },
        { "灯灯\n灯", "灯灯\n灯", 3 },
        { "灯😀灯", "灯\n😀\n灯", 1 }, // Wider than a line, and never cut in two.
        { "灯笼", "灯\n笼", -4 },
    };
    for (const auto& each : cases)
        EXPECT_EQ(Tools::formatLineMax(each.text, each.lineMax), each.wrapped);
}

TEST_F(ToolsTexts, wrapsEnglishBetweenWords)
{
    game.isEnglish = true;
    // Five wide characters make room for ten letters: aaaa bbbb takes 9, so cccc moves down and
    // the space at the break goes. The bracketed part stays on its line even beyond the limit.
    const std::pair<String, String> cases[] {
        { "aaaa bbbb cccc", "aaaa bbbb\ncccc" },
        { "aaaaaaaaaaaa bbbb cccc", "aaaaaaaaaaaa bbbb cccc" },
        { "aaaa b\nbbb cccc", "aaaa b\nbbb cccc" },
        { "aaaa  ( bbbb ) cccc", "aaaa  ( bbbb )\ncccc" },
        { "aaaa bbbb \n cccc", "aaaa bbbb \n cccc" },
    };
    for (const auto& [text, wrapped] : cases)
        EXPECT_EQ(Tools::formatLineMax(text, 5), wrapped);
}

TEST_F(ToolsTexts, writesMarkup)
{
    EXPECT_EQ(Tools::formatColor(""), "");
    EXPECT_EQ(Tools::formatColor("免费(3)"),
        "<FONT COLOR='#ffffff' SIZE='25'>免费<FONT COLOR='#a0a0a0'>3</FONT></FONT>");
    EXPECT_EQ(Tools::formatColor("[a](b)", Value::list({ 0x030205, 0xFF })),
        "<FONT COLOR='#30205' SIZE='25'>[a]<FONT COLOR='#ff'>b</FONT></FONT>");
    // Curly brackets take the fourth colour and round ones the second. An outer colour of 0 adds
    // no outer tag.
    EXPECT_EQ(Tools::formatColor("a{b}", Value::list({ 0, 0, 0, 0xFF })), "a<FONT COLOR='#ff'>b</FONT>");
    // The window is 1.5 times the stage, so a size of 25 becomes 37.5 and is written as 37.
    app.system.windowSize = { 960, 1440 };
    app.startStage().setStageSize(640, 960);
    EXPECT_EQ(Tools::formatFontColor("a", 0x10, 25), "<FONT COLOR='#10' SIZE='37'>a</FONT>");
    EXPECT_EQ(Tools::formatLine({ "a", "b" }, "center"), "<P ALIGN ='center'>a</P><P ALIGN ='center'>b</P>");
    EXPECT_EQ(Tools::replaceColor("'#a0a0a0' '#30205'", 0xABCDEF), "'#abcdef' '#abcdef");
}

TEST_F(ToolsTexts, measuresAndChangesPlainTexts)
{
    // Three letters make a width of 1.5, and the half is dropped.
    EXPECT_EQ(Tools::getStringLength("abc"), 1);
    EXPECT_EQ(Tools::getStringLength("免费a"), 2);
    // Two line feeds and one carriage return are counted; the empty text adds nothing, though it
    // would fit anywhere.
    EXPECT_EQ(Tools::searchString("a\nb\r\nc", { "\n", "\r", "" }), 3);
    EXPECT_EQ(Tools::fillString(2, 4), "0002");
    EXPECT_EQ(Tools::fillString("12345", 4), "12345");
    EXPECT_EQ(Tools::fillString("灯", 3, "-", false), "灯--");
    EXPECT_EQ(Tools::trim(" a b"), "a b");
    EXPECT_EQ(Tools::getSpaceString(2), "　　");
    // The dot is taken as a plain character, not as a pattern that fits any.
    EXPECT_EQ(Tools::replaceReg("a.b{c\\.", ".", "-"), "a-b{c\\-");
    EXPECT_EQ(Tools::replaceReg("a{b\\", "\\", "{"), "a{b{");
    EXPECT_EQ(Tools::getValueByString("B01#12#x", "#", 1), (std::vector<int> { 12, 0 }));
}

TEST_F(ToolsTexts, dumpsValues)
{
    const Value inner = Value::list({ 1, true });
    // A key that cannot stand as a name, such as 1b, is quoted.
    EXPECT_EQ(Tools::toString(
                  Value::record({ { "a", inner }, { "1b", Value::record() }, { "d", Value::date(5) } })),
        "{\n\ta:\n\t[\n\t\t1,\n\t\ttrue\n\t],\n\t\"1b\":{},\n\td:new Date(5)\n}");
    EXPECT_EQ(Tools::toString(Value::list({ Value::record({ { "a", "b" } }) })), "[{a:\"b\"}]");
    inner.push(inner);
    EXPECT_FALSE(Tools::toString(inner).empty());
    inner.clear();
}

TEST_F(ToolsTexts, writesDurations)
{
    const struct {
        double seconds;
        // 90061 seconds are 1 day, 1 hour, 1 minute and 1 second; a clock has no days and shows 25
        // hours. isShort keeps just the largest unit, and for 59 seconds it goes up to 1分.
        bool isClock, hasSeconds, isShort;
        const char* text;
    } cases[] {
        { 0, true, true, false, "00:00" },
        { -1, true, true, false, "00" },
        { 65.9, true, true, false, "01:05" },
        { 3725, true, true, false, "01:02:05" },
        { 90061, true, true, false, "25:01:01" },
        { 3725, true, false, false, "01:02" },
        { 90061, false, true, false, "1天1时1分1秒" },
        { 59, false, false, true, "1分" },
        { 7300, true, true, true, "2时" },
        { 86400, false, false, true, "1天" },
    };
    for (const auto& each : cases)
        EXPECT_EQ(Tools::formatTime(each.seconds, each.isClock, each.hasSeconds, each.isShort), each.text);
    EXPECT_EQ(Tools::formatTimeSingle(90061, 0), 1);
    // Unit 1 is the hours left after whole days: 93600 seconds are one day and 7200 seconds.
    EXPECT_EQ(Tools::formatTimeSingle(86400 + 7200, 1), 2);
    EXPECT_EQ(Tools::formatTimeSingle(200000, 2), 2);
}

TEST_F(ToolsTexts, writesDates)
{
    EXPECT_EQ(Tools::formatTimes(kNow), "2026年1月1日0点");
    EXPECT_EQ(Tools::formatTimes(kNow, false, true, true, false), "1月1日");
    game.serverTime = kNow + 3723'000;
    EXPECT_EQ(Tools::formatTimeNow(), "01:02:03");
    EXPECT_EQ(Tools::getDate(kNow, true).dateMs(), kNow - 28'800'000);
}

TEST_F(ToolsTexts, findsTheNextHourOfADay)
{
    const Value hours = Value::list({ 6, 12, 18 });
    // An hour that has just struck is past, so 12 leads to 18. After the last one the list starts
    // again with 6.
    const std::pair<double, int> cases[] { { 5.98, 6 }, { 12, 18 }, { 19, 6 } };
    for (const auto& [now, next] : cases) {
        game.serverTime = kNow + now * 3'600'000;
        EXPECT_EQ(Tools::getTimeByHours(hours), next);
    }
    EXPECT_EQ(Tools::getTimeByHours(Value::list({ 9 })), 9);
    EXPECT_EQ(Tools::getTimeByHours(Value::list()), 0);
}

TEST(ToolsNumbers, roundsHalvesAwayFromZero)
{
    // In binary 0.07 * 100 comes out just above 7, so it is not taken as whole and keeps its
    // decimal.
    const std::pair<double, const char*> percentages[] { { 0.5, "50%" }, { 0.125, "12.5%" }, { 0.07, "7.0%" },
        { 1, "100%" } };
    for (const auto& [number, text] : percentages)
        EXPECT_EQ(Tools::toPercentage(number), text);
    // The number is rounded to two decimals before it goes up: 2.004 becomes 2.00 and stays 2,
    // while 2.006 becomes 2.01 and gives 3.
    const std::pair<double, int> ceilings[] { { 2.001, 2 }, { 2.004, 2 }, { 2.006, 3 }, { 2.3, 3 },
        { 12.006, 13 }, { -2.5, -2 }, { -2.7, -2 }, { NAN, 0 } };
    for (const auto& [number, up] : ceilings)
        EXPECT_EQ(Tools::toCeil(number), up) << number;
    const std::pair<double, const char*> numbers[] { { 2, "2" }, { 3.0, "3" }, { 1.26, "1.3" },
        { 0.01, "0.0" } };
    for (const auto& [number, text] : numbers)
        EXPECT_EQ(Tools::toNumberString(number), text);
    EXPECT_EQ(Tools::toNumber(1.26), 1.3);
}
