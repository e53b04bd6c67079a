/*
 * Checks how marked-up text is read, how text is broken into lines and measured, and how a text
 * field draws, finds the caret and reports taps on links. Small helpers turn a source or a layout
 * into plain strings to compare. The expected widths rest on the app font, where a Chinese
 * character is as wide as the font size. Fonts, the current stage and the glyph atlas are shared
 * between tests, so a test that registers a font or sets the current stage takes it back at its
 * end.
 */
#include "platform/display/DrawList.h"
#include "platform/display/Renderer.h"
#include "platform/display/Stage.h"
#include "platform/native/NativeNodes.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/text/TextField.h"

using testing::ElementsAre;

namespace {

String shown(std::string_view source) { return readMarkup(source).text; }

std::vector<String> linesOf(const TextLayout& layout)
{
    std::vector<String> result;
    for (size_t i = 0; i < layout.lines().size(); ++i) {
        // A line's range counts glyphs, while the text is cut by offsets. The last line may end
        // one past the last glyph; there the length of the text stands in. Breaks and blanks at
        // the end of a line stay in the result.
        const auto start = [&layout](uint32_t glyph) {
            return glyph < layout.glyphs().size() ? layout.glyphs()[glyph].offset : layout.text().size();
        };
        const auto& line = layout.lines()[i];
        result.push_back(layout.text().substr(start(line.begin), start(line.end) - start(line.begin)));
    }
    return result;
}

std::vector<String> wrapped(std::string_view text, double width)
{
    TextLayout layout;
    layout.build(text, { .size = 20 }, { .boxWidth = width });
    return linesOf(layout);
}

// A font whose only glyphs are "1" and "2", 10 wide and 20 high, at size 20.
Ref<BitmapFont> digitFont()
{
    // A digit steps 12 though it is 10 wide, and the two pictures side by side just fill the
    // texture of 20 by 20.
    auto data = readBitmapFont(R"(<glyphs name="Digits" image="digits.png" size="20">
        <glyph c="1" x="0" y="0" w="10" h="20" dx="0" dy="0" step="12"/>
        <glyph c="2" x="10" y="0" w="10" h="20" dx="0" dy="0" step="12"/></glyphs>)");
    return make<BitmapFont>(*data, Texture::fromColor(0xFFFFFF, 20, 20));
}

}

TEST(Markup, showsWhatIsNoTag)
{
    // A tag needs a letter after its opening sign or slash and a closing sign, else it is shown as
    // text. A closing sign within quotes belongs to the value, but where the quote would swallow
    // the rest, the tag ends at the first one. Entities are decoded once, and unknown ones stay.
    // Paragraphs stand on lines of their own without doubling a break beside them, and an empty
    // one keeps its line.
    const std::pair<const char*, const char*> cases[] = {
        { "a<FONT COLOR='#30205' SIZE='32'>b</FONT>c", "abc" },
        { "1 < 2 > 1, <3, <>, </>", "1 < 2 > 1, <3, <>, </>" },
        { "<中文>", "<中文>" },
        { "<font", "<font" },
        { "a <b c", "a <b c" },
        { "a <b <U>c</U>", "a <b c" },
        { "</FONT></P></A><B>x</U><UNKNOWN thing=1>y", "xy" },
        { "<font color=\"#ff\" size = '3' / >x", "x" },
        { "<FONT COLOR='#ff>red</FONT> it's", "red it's" },
        { "<A HREF='a>b'>x</A>", "x" },
        { "&lt;B&gt; &amp;amp; &quot;&apos; &nbsp; & &l", "<B> &amp; \"' &nbsp; & &l" },
        { "a<BR>b<br/>c\nd\r\ne\rf", "a\nb\nc\nd\ne\nf" },
        { "<P>a</P><P ALIGN ='center'>b</P>", "a\nb" },
        { "a<P>b</P>c", "a\nb\nc" },
        { "<P>a</P>\n<P>b</P>", "a\nb" },
        { "<P>a</P><P></P><P>b</P>", "a\n\nb" },
        { "  a  <B> b </B>", "  a   b " },
        { "", "" },
    };
    for (const auto& [source, text] : cases)
        EXPECT_EQ(shown(source), text) << source;

    const String typed = "<FONT COLOR='#FF'>&amp;\"</FONT>";
    // Escaping must undo exactly one reading, so that typed tags and entities come out as typed.
    EXPECT_EQ(shown(escapeMarkup(typed)), typed);
    EXPECT_EQ(shownCharacters("<P>免<B>费</B></P><P>😀</P>"), 4);
}

TEST(Markup, innerTagsOverrideOuterOnes)
{
    const Markup markup
        = readMarkup("a<FONT COLOR='#30205' SIZE='32'>b<font color=\"#FF0000\"><B>c</font>d</FONT>"
                     "<A HREF='http://x/?a=1&amp;b=2'>e</A></B><FONT COLOR='#1234567' SIZE='x'>f");
    struct Look {
        size_t begin;
        int32_t color;
        float size;
        bool isBold;
        int link;
        bool operator==(const Look&) const = default;
    };
    std::vector<Look> looks;
    for (const MarkupSpan& span : markup.spans)
        looks.push_back({ span.begin, span.color, span.sizePixels, span.isBold, span.link });
    EXPECT_EQ(markup.text, "abcdef");
    // Here -1 stands for no colour or no link and 0 for no size. Five digits are read as a number,
    // 0x030205, while seven digits and a size of x change nothing. The inner font sets a colour
    // and inherits the 32. Closing it before d brings the outer colour back but leaves the bold,
    // opened inside it, until its own end.
    EXPECT_TRUE((looks
        == std::vector<Look> { { 0, -1, 0, false, -1 }, { 1, 0x030205, 32, false, -1 },
            { 2, 0xFF0000, 32, true, -1 }, { 3, 0x030205, 32, true, -1 }, { 4, -1, 0, true, 0 },
            { 5, -1, 0, false, -1 } }));
    // The link number of a span is a place in this list, and the entity in the address is decoded.
    EXPECT_THAT(markup.links, ElementsAre("http://x/?a=1&b=2"));
}

TEST(Markup, isDoneWithHostileTextInNoTime)
{
    // Each piece is repeated up to 300,000 bytes: tags and quotes that never close, deep nesting,
    // a huge size, a byte that is not UTF-8. Reading to the end of the text for each piece would
    // take billions of steps. The height is asked for to force the reading and the layout; the
    // test itself sets no time limit.
    for (const char* piece : { "<", "<a ", "<a b='", "<a b='>' ", "<a b='>' c=\">\"", "<B>", "</P><P>", "&",
             "<FONT SIZE='1e99'>x", "<P ALIGN='right'>\xFF", "<A HREF='" }) {
        String text;
        while (text.size() < 300'000)
            text += piece;
        TextField field(20, 20, text);
        field.setMarkup(true);
        EXPECT_GE(field.textBounds().height, 0) << piece;
    }
}

TEST(Text, wrapsChineseAnywhereAndLatinAtBlanks)
{
    // At size 20 a character is 20 wide, so 60 holds three.
    EXPECT_THAT(wrapped("灯城英雄录", 60), ElementsAre("灯城英", "雄录"));
    EXPECT_THAT(wrapped("灯城英雄录", 20), ElementsAre("灯", "城", "英", "雄", "录"));
    // A line takes at least one character even where none fits, so the breaking comes to an end.
    EXPECT_THAT(wrapped("灯城", 1), ElementsAre("灯", "城"));
    EXPECT_THAT(wrapped("灯城\n\n英", 500), ElementsAre("灯城\n", "\n", "英"));
    EXPECT_THAT(wrapped("train your heroes", 130), ElementsAre("train your ", "heroes"));
    // The Latin run stays whole, so the line breaks before it with 40 of its 80 used.
    EXPECT_THAT(wrapped("等级Lv.15了", 80), ElementsAre("等级", "Lv.15了"));
    EXPECT_THAT(
        wrapped("灯城英，雄", 60), ElementsAre("灯城", "英，雄")); // No comma at the beginning of a line,
    // Taking 英 down with the comma would make 80 for a line of 60 and so a third line; in the case
    // before it made just 60.
    EXPECT_THAT(wrapped("灯城英，雄录", 60), ElementsAre("灯城英", "，雄录")); // but for a line saved.
    // With one character to a line, none can go down with the comma.
    EXPECT_THAT(wrapped("灯，", 20), ElementsAre("灯", "，"));

    const auto cut = wrapped("a incomprehensibilities", 100);
    EXPECT_GT(cut.size(), 2u); // Only the word that is too long for a line is cut, and it begins a line.
    EXPECT_EQ(cut[0], "a ");
}

TEST(Text, linesStandOnePointTwoSizesApartInEveryFont)
{
    Fonts::add("Digits", digitFont());
    // No font is added here as Nobody, and the spacing holds all the same.
    for (const char* font : { "AppFont", "Nobody", "Digits" }) {
        TextField field(200, 100, "1\n2\n1", font, 25);
        // Three lines of 25 * 1.2 make 90, and of 20 * 1.2 make 72. The leading of 5 counts twice,
        // between the lines, for 82.
        EXPECT_NEAR(field.textBounds().height, 90, 1e-3) << font;
        field.setSize(20);
        EXPECT_NEAR(field.textBounds().height, 72, 1e-3) << font;
        field.setLeading(5);
        EXPECT_NEAR(field.textBounds().height, 82, 1e-3) << font;
    }
    Fonts::remove("Digits");
}

TEST(Text, boundsFollowEveryChangeAndExceedTheBox)
{
    TextField field(200, 100, "灯城", kAppFont, 20);
    // Two characters of 20 and one line of 20 * 1.2. In the box of 200 by 100 that leaves x at 200
    // - 40 = 160 on the right and y at (100 - 24) / 2 = 38 in the middle.
    EXPECT_EQ(field.textBounds(), (Rect { 0, 0, 40, 24 }));
    field.setHAlign("right");
    field.setVAlign("center");
    EXPECT_NEAR(field.textBounds().x, 160, 1e-3);
    EXPECT_NEAR(field.textBounds().y, 38, 1e-3);
    field.setHAlign("center");
    field.setWidth(100);
    EXPECT_NEAR(field.textBounds().x, 30, 1e-3);
    // The width sets the box in which the text is laid out and leaves the scale alone.
    EXPECT_EQ(field.scaleX(), 1);
    field.setHeight(12);
    // Centred text taller than its box begins above it: (12 - 24) / 2.
    EXPECT_NEAR(field.textBounds().y, -6, 1e-3);
    field.setText("");
    EXPECT_TRUE(field.textBounds().isEmpty());
    EXPECT_EQ(field.measure(), (Rect { 0, 0, 100, 12 }));

    field.setMarkup(true);
    field.setText("<P ALIGN='left'>灯</P><P ALIGN='right'>城</P>");
    // One character at the left edge and one at the right, on two lines, together span the box.
    EXPECT_NEAR(field.textBounds().width, 100, 1e-3);
}

TEST(Text, markupSizesAreDevicePixels)
{
    const auto stage = make<Stage>(640, 960);
    Stage::setCurrent(stage);
    stage->setViewport({ 0, 0, 1280, 1920 });
    TextField field(500, 100, "<FONT SIZE='40'>灯城</FONT>", kAppFont, 30);
    field.setMarkup(true);
    // At two pixels to a unit, 40 pixels are 20 units for each of the two characters.
    EXPECT_NEAR(field.textBounds().width, 40, 1e-3);
    NativeText native(500, 100, field.text(), kAppFont, 30); // Its units are pixels.
    native.setMarkup(true);
    EXPECT_NEAR(native.textBounds().width, 80, 1e-3);
    stage->setViewport({ 0, 0, 640, 960 });
    // The field follows the new viewport without being set anew.
    EXPECT_NEAR(field.textBounds().width, 80, 1e-3);
    EXPECT_NEAR(measureMarkup(field.text(), { .size = 30 }).width, 80, 1e-3);
    Stage::setCurrent(nullptr);
}

TEST(Text, picturesOfAFontAreCompletedByTheAppFont)
{
    Fonts::add("Digits", digitFont());
    // At twice the font's own size of 20 the step of 12 becomes 24, so two digits take 48 and a
    // borrowed character adds 40.
    EXPECT_NEAR(measureText("12", { .font = "Digits", .size = 40 }).width, 48, 1e-3);
    EXPECT_NEAR(measureText("12灯", { .font = "Digits", .size = 40 }).width, 88, 1e-3);
    Fonts::remove("Digits");

    EXPECT_FALSE(readBitmapFont("<sheet/>"));
    EXPECT_FALSE(readBitmapFont("<glyphs size='nan'><glyph c='1'/></glyphs>"));
    // The glyph without a character is dropped, while the one with wild numbers is kept and its x
    // raised to at least 0.
    const auto odd
        = readBitmapFont("<glyphs size='10'><glyph/><glyph c='1' x='-5' w='1e30' step='nan'/></glyphs>");
    ASSERT_TRUE(odd);
    EXPECT_EQ(odd->glyphs.size(), 1u);
    EXPECT_GE(odd->glyphs.at('1').x, 0);
}

TEST(Text, anUnreadableFontLeavesTheOldOne)
{
    // A thousand equal bytes are no font, and the failed attempt must not leave the name
    // registered.
    EXPECT_FALSE(Fonts::add("Broken", std::vector<uint8_t>(1000, 7)));
    EXPECT_FALSE(Fonts::has("Broken"));
}

TEST(Text, drawsItsGlyphsWithinItsBounds)
{
    Fonts::add("Digits", digitFont());
    const std::pair<const char*, const char*> cases[] = { { "AppFont", "灯田" }, { "Digits", "12" } };
    for (const auto& [font, text] : cases) {
        const auto field = make<TextField>(200, 100, text, font, 40, 0xFF0000);
        field->setHAlign("center");
        field->setVAlign("center");
        const Ref<Bitmap> picture = captureNode(*field);
        ASSERT_TRUE(picture);
        // The edges begin inside out, so the first inked pixel sets all four. Without ink the
        // width would be -200, and the check on it below would fail.
        int left = 200, top = 100, right = 0, bottom = 0;
        for (int y = 0; y < picture->height(); ++y) {
            for (int x = 0; x < picture->width(); ++x) {
                const uint8_t* pixel = picture->row(y) + x * 4;
                // The text is pure red, so green in any pixel would come from somewhere else.
                EXPECT_EQ(pixel[1], 0);
                // Soft edges below half cover do not count as ink.
                if (pixel[3] < 128)
                    continue;
                left = std::min(left, x);
                top = std::min(top, y);
                right = std::max(right, x + 1);
                bottom = std::max(bottom, y + 1);
            }
        }
        const Rect ink { double(left), double(top), double(right - left), double(bottom - top) };
        const Rect bounds = field->textBounds();
        EXPECT_EQ(ink.intersection(bounds), ink) << font;
        EXPECT_GT(ink.width, bounds.width * 0.7) << font;
        // The box is 100 high, so centred ink has its middle near 50.
        EXPECT_NEAR(ink.y + ink.height / 2, 50, 4) << font;
    }
    Fonts::remove("Digits");
}

TEST(Text, aChangedNumberNeedsNoNewGlyphs)
{
    const auto field = make<TextField>(200, 100, "0123456789", kAppFont, 33);
    field->setGlow({});
    DrawList list;
    const auto draw = [&] { Painter(list).drawNode(*field); };
    draw();
    // Counted after the first drawing, as the atlas may hold glyphs from elsewhere; by now the ten
    // digits are in it, and a new order of them needs no cell.
    const size_t cells = GlyphAtlas::instance().cellCount();
    field->setText("97531");
    draw();
    EXPECT_EQ(GlyphAtlas::instance().cellCount(), cells);
    field->setText("9二");
    draw();
    EXPECT_EQ(GlyphAtlas::instance().cellCount(), cells + 2); // The glyph and its outline.
}

TEST(Text, aTapOnALinkBubblesItsTarget)
{
    const auto stage = make<Stage>(640, 960);
    const auto field = make<TextField>(300, 100, "灯城<A HREF='event:shop'>英雄</A>", kAppFont, 20);
    field->setMarkup(true);
    stage->addChild(field);
    String target;
    // Appends, so that two events for one tap would show.
    stage->on("textLink", [&target](Event& event) { target += event.data.toText(); });
    const auto tap = [&](Point from, Point to) {
        stage->start();
        stage->pushTouch(1, TouchPhase::Began, from);
        stage->pass(0.033, true);
        stage->pushTouch(1, TouchPhase::Ended, to);
        stage->pass(0.033, true);
    };
    tap({ 50, 10 }, { 50, 10 });
    EXPECT_EQ(target, "") << "not in link mode";
    field->setLinkMode(true);
    // The first two characters take 0 to 40 and the link 40 to 80, so x 10 misses it. The next tap
    // begins on the link but ends at y 80, below the line, and does not count, while the slip of 2
    // in the last one does.
    tap({ 10, 10 }, { 10, 10 });
    tap({ 50, 10 }, { 50, 80 });
    EXPECT_EQ(target, "");
    tap({ 50, 10 }, { 52, 12 });
    EXPECT_EQ(target, "event:shop");
}

TEST(Text, findsTheCaret)
{
    TextField field(40, 100, "灯😀城", kAppFont, 20);
    // The emoji counts as two positions, so the text has 4. Two characters fill the width of 40,
    // and the third begins the second line: behind it the caret is at x 20, y 24.
    EXPECT_EQ(field.caretRect(1).x, 20);
    EXPECT_EQ(field.caretRect(4).x, 20);
    EXPECT_NEAR(field.caretRect(4).y, 24, 1e-3);
    EXPECT_EQ(field.positionAt({ 5, 5 }), 0);
    // A point beyond the text gives the position at its end.
    EXPECT_EQ(field.positionAt({ 500, 500 }), 4);
}
