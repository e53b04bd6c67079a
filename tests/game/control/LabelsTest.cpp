/*
 * Checks how text labels measure, cut and place their text, how an icon stands beside one, and
 * when a scroll container shows its two edge shadows. Expected boxes are plain numbers, while
 * rendered text is compared through textBounds() with a tolerance or a range. Controls that must
 * take part in layout or input go through put() first, and the size estimate is read from labels
 * that were only made. Shadows are read after app.step(), once the new position or height is set.
 */
#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/C_IconText.h"
#include "game/view/control/C_ScrollContainer.h"
#include "game/view/control/Place.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "platform/ui/ScrollContainer.h"
#include "tests/game/control/ControlTest.h"

namespace {

class LabelsTest : public ControlTest { };

TEST_F(LabelsTest, estimatesItsBox)
{
    struct Case {
        const char* text;
        int size;
        double width, height;
        bool isMarkup = false;
    };
    // Width is characters times size plus 10, height is lines times size plus 10 for each line.
    // The line breaks count as characters: "a\nb\nc" at 25 gives 5 * 25 + 10 = 135 wide and 3 * 35
    // = 105 high. Empty text still keeps one line, 10 by 35. Markup of size 20 is 28 high where
    // plain text is 30.
    for (const Case& c : {
             Case { "", 25, 10, 35 },
             Case { "four", 20, 90, 30 },
             Case { "灯城夜市", 20, 90, 30 },
             Case { "a\nb\nc", 25, 135, 105 },
             Case { "<FONT COLOR='#FF0000' SIZE='20'>灯城</FONT>", 20, 90, 28, true },
         }) {
        SCOPED_TRACE(c.text);
        // Both branches of the conditional must have one type, hence the explicit Ref<C_TextField>
        // around the markup label.
        const auto label = c.isMarkup ? Ref<C_TextField>(make<C_HtmlText>(c.text, -1, -1, c.size))
                                      : make<C_TextField>(c.text, -1, -1, c.size);
        EXPECT_EQ(label->width(), c.width);
        EXPECT_EQ(label->height(), c.height);
    }
}

TEST_F(LabelsTest, keepsTheBoxThatItAnswers)
{
    // The text is right-aligned, so its right edge shows which width the layout uses. Widening
    // from 120 to 300 moves that edge by 180, although width() goes on answering 120.
    const auto label = put(make<C_TextField>("lantern", 120, 30, 20, 0, "right"));
    const double right = label->textBounds().right();
    label->setWidth(300);
    EXPECT_EQ(label->width(), 120);
    EXPECT_NEAR(label->textBounds().right(), right + 180, 1);
}

TEST_F(LabelsTest, aLineIsCutWhereItsWidthEnds)
{
    const String title = "2015年3月1日停服维护补偿公告";
    EXPECT_EQ(Place::shortLabel(*root, title, { 0, 0, 420, 38 }, { .isBold = true })->text(), title);
    // The same title fits into 420 but not into 300. The lower bound below matters as much as the
    // upper one: without it, a label cut down to the bare ellipsis would pass.
    const auto cut = Place::shortLabel(*root, title, { 0, 0, 300, 38 }, { .isBold = true });
    EXPECT_TRUE(cut->text().ends_with("…"));
    EXPECT_LE(cut->textBounds().width, 300);
    EXPECT_GT(cut->textBounds().width, 300 - 2 * 25);
}

TEST_F(LabelsTest, onlyTheClickRectangleTakesTouches)
{
    const auto label = put(make<C_TextField>("lantern", 120, 30), 100, 100);
    std::vector<Value> taps; // Bubbled up to the root.
    root->on("triggered", [&](Event& event) { taps.push_back(event.data); });
    // This point is the middle of the label, 100 + 120 / 2 and 100 + 30 / 2, so a miss here means
    // that the text itself takes no touches.
    EXPECT_FALSE(root->hit({ 160, 115 }));
    label->addClickRect(200, 80);
    // The tap lies 30 left of the label's corner and 20 above it, so it lands only if the
    // rectangle reaches beyond the label's box. Centred on the label, 200 by 80 would begin at 60,
    // 75. The event carries the point in the root's coordinates.
    app.tap({ 70, 80 });
    app.tap({ 70, 80 });
    ASSERT_EQ(taps.size(), 2u);
    EXPECT_EQ(taps[0]["x"], 70);
    EXPECT_EQ(taps[0]["y"], 80);
}

TEST_F(LabelsTest, iconAndTextStandSideBySide)
{
    addPicture("coin", 40, 80);
    const auto text = put(make<C_IconText>("coin", "250"));
    const Node& icon = *text->childAt(0);
    const auto label = text->childAt(1);
    // Positions are checked against the measured text, not the label's estimated box.
    const Rect shown = static_cast<C_HtmlText*>(label)->textBounds();
    EXPECT_EQ(label->x(), 0);
    EXPECT_NEAR(icon.x(), shown.width + 5, 1e-9);
    EXPECT_EQ(label->y(), std::trunc((80 - shown.height) / 2));
    // The gap of 5 between text and icon is not part of the answered width.
    EXPECT_NEAR(text->width(), 40 + shown.width, 1e-9);

    // At scale 0.5 the 40 by 80 picture takes 20 by 40, so the text begins at 20 + 5 = 25. The
    // child order stays the same: the icon is child 0 even when it is drawn last.
    const auto first = put(make<C_IconText>("coin", "250", 0.5, C_IconText::kIconFirst));
    EXPECT_EQ(first->childAt(0)->x(), 0);
    EXPECT_EQ(first->childAt(1)->x(), 25);
    EXPECT_EQ(first->childAt(1)->y(), 5) << "Half of what the icon is higher than the text.";
}

TEST_F(LabelsTest, shadowsTellThatThereIsMore)
{
    const auto box = put(make<C_ScrollContainer>(200, 300));
    // The two shadows are the children at index 1 and 2 of the box itself, start before end.
    // Another order of children breaks this lookup.
    const auto shadow = [&](int index) { return box->children()[1 + index]->visible(); };
    const auto content = Tools::getQuad(200, 800);
    box->addChild(content);
    struct Case {
        double position;
        bool start, end;
    };
    // 800 of content in a box of 300 leaves 500 to scroll. The start shadow needs more than 10
    // scrolled away, so 10 hides it and 11 shows it. The end shadow still shows with exactly 10
    // left, at 490, and goes at 491.
    for (const Case& c : { Case { 10, false, true }, Case { 11, true, true }, Case { 490, true, true },
             Case { 491, true, false } }) {
        SCOPED_TRACE(c.position);
        box->scroll().setScrollY(c.position);
        app.step();
        EXPECT_EQ(shadow(0), c.start);
        EXPECT_EQ(shadow(1), c.end);
    }
    // Content lower than the box leaves nothing to scroll, so both shadows must go, even though
    // the last position was near the end.
    content->setHeight(100);
    app.step();
    EXPECT_FALSE(shadow(0));
    EXPECT_FALSE(shadow(1));
}

}
