/*
 * Puts push buttons, icon buttons and check boxes on a test stage, sends them simulated touches
 * and checks their events, skins, blends and label places. The fixture registers plain pictures of
 * known size first, because the expected coordinates follow from them. Tests that tap hook the
 * shared counter to the control's "triggered" event, let a chosen time pass between taps and
 * compare the count. That time matters, since a button ignores touches for a while after a tap it
 * has accepted.
 */
#include "game/view/control/C_CheckBox.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/C_IconButton.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/ui/ScrollContainer.h"
#include "tests/game/control/ControlTest.h"

namespace {

class ButtonsTest : public ControlTest {
protected:
    ButtonsTest()
    {
        for (const char* const skin : { C_Button::NORMAL, C_Button::NORMAL1, C_Button::NORMAL3,
                 "ui_bg_normal0_0001", "ui_bg_box", "ui_bg_check_0000", "ui_bg_check_0001" })
            addPicture(skin, 100, 60);
        addPicture("icon", 40, 40);
    }

    // A tap within one frame pair, begun at a time after the last one's end.
    void tapAfter(double seconds, Point point = { 50, 30 })
    {
        // The wait comes first and both touch frames last zero seconds, so successive taps lie
        // exactly the given time apart.
        app.step(seconds);
        app.touch(0, TouchPhase::Began, point);
        app.step(0);
        app.touch(0, TouchPhase::Ended, point);
        app.step(0);
    }

    int triggered = 0;
};

TEST_F(ButtonsTest, ignoresTouchesForHalfASecondAfterEachTap)
{
    const auto button = put(make<C_Button>("", "ui_bg_box"));
    count(*button, "triggered", triggered);
    // The first tap counts, the one at 0.49 is ignored and the one at 0.51 counts, so an ignored
    // tap does not start the wait again. The last comes exactly 0.5 after the one before it, which
    // is already enough.
    tapAfter(0);
    tapAfter(0.49);
    EXPECT_EQ(triggered, 1);
    tapAfter(0.02);
    EXPECT_EQ(triggered, 2);
    tapAfter(0.5);
    EXPECT_EQ(triggered, 3);
}

TEST_F(ButtonsTest, aTouchThatHasLeftDoesNotPressAgain)
{
    const auto button = put(make<C_Button>("", "ui_bg_box"));
    count(*button, "triggered", triggered);
    app.touch(0, TouchPhase::Began, { 50, 30 });
    app.step();
    EXPECT_EQ(button->childAt(0)->blend(), "normal|2,2,2");
    // x 300 is outside the 100 wide button, so the pressed look goes. Ending the touch inside
    // again must not bring it back to life.
    app.touch(0, TouchPhase::Moved, { 300, 30 });
    app.step();
    EXPECT_EQ(button->childAt(0)->blend(), "auto");
    app.touch(0, TouchPhase::Moved, { 50, 30 });
    app.step();
    app.touch(0, TouchPhase::Ended, { 50, 30 });
    app.step();
    EXPECT_EQ(triggered, 0);
}

TEST_F(ButtonsTest, aListThatScrollsTakesTheTouchOnceItIsNoTapAnyMore)
{
    const auto list = put(make<ScrollContainer>(640, 300));
    list->addChild(make<Quad>(100, 900));
    const auto button = make<C_Button>("", "ui_bg_box");
    list->addChild(button);
    count(*button, "triggered", triggered);
    // The order matters, as the counter is not reset between rounds: it must still be 0 after 31
    // and reach 1 after 30. The longer drag ends at y 19, still on the button, so it is the list
    // that takes the touch away.
    for (const double way : { 31, 30 }) {
        list->scrollTo(0, 0);
        app.run(1);
        app.drag({ 50, 50 }, { 50, 50 - way }, 1);
        EXPECT_EQ(triggered, way == 30) << way;
    }
}

TEST_F(ButtonsTest, takesTouchesAroundItOnce)
{
    const auto button = put(make<C_Button>("", "ui_bg_box"), 200, 200);
    count(*button, "triggered", triggered);
    button->addClickRect(300, 300);
    // The button itself starts at (200, 200), so this point is 80 outside it on both axes and only
    // the added rectangle can catch it.
    tapAfter(1, { 120, 120 });
    EXPECT_EQ(triggered, 1);
    button->clearClickRect();
    tapAfter(1, { 120, 120 });
    EXPECT_EQ(triggered, 1);
}

TEST_F(ButtonsTest, aGreyButtonStillTriggersUnlessTold)
{
    const auto button = put(make<C_Button>("", "ui_bg_box"));
    count(*button, "triggered", triggered);
    button->setEnabled(false);
    EXPECT_TRUE(button->filter());
    tapAfter(1);
    EXPECT_EQ(triggered, 1);
    // The third argument is what stops the taps. Left at its default above, the button was grey
    // and still counted one.
    button->setEnabled(false, false, false);
    tapAfter(1);
    EXPECT_EQ(triggered, 1);
    button->setEnabled(true);
    EXPECT_FALSE(button->filter());
    tapAfter(1);
    EXPECT_EQ(triggered, 2);
}

TEST_F(ButtonsTest, pressedLooks)
{
    struct Case {
        const char *skin, *pressed, *blend;
        bool overShow = true;
    };
    // A skin with a pressed partner swaps to it, with or without the brighter blend. "ui_bg_box"
    // keeps its own picture and changes only the blend, or nothing at all when overShow is false.
    for (const Case& c : {
             Case { C_Button::NORMAL, C_Button::NORMAL3, "auto" },
             Case { C_Button::NORMAL1, "ui_bg_normal0_0001", "normal|2,2,2" },
             Case { "ui_bg_box", "ui_bg_box", "normal|2,2,2" },
             Case { "ui_bg_box", "ui_bg_box", "auto", false },
         }) {
        SCOPED_TRACE(c.skin);
        const auto button = put(make<C_Button>("", c.skin, c.overShow));
        button->setWidth(250);
        // Normal and pressed skins may be separate children, so this takes the first visible one.
        // It needs at least one visible part, because the result of the search is dereferenced
        // directly.
        const auto shown = [&]() -> Node& {
            const auto parts = button->children();
            return **std::find_if(
                parts.begin(), parts.end(), [](const auto& part) { return part->visible(); });
        };
        button->setHover(true);
        EXPECT_EQ(shown().shownTexture(), c.pressed);
        EXPECT_EQ(shown().blend(), c.blend);
        EXPECT_EQ(shown().width(), 250);
        button->setHover(false);
        EXPECT_EQ(shown().shownTexture(), c.skin);
        EXPECT_EQ(shown().blend(), "auto");
        button->removeFromParent(Disposal::Dispose);
    }
}

TEST_F(ButtonsTest, aSelectedTabShowsItsPressedSkin)
{
    const auto button = put(make<C_Button>("", C_Button::NORMAL1));
    // The second argument selects the button: it shows the pressed skin and is not greyed, unlike
    // a plain setEnabled(false).
    button->setEnabled(false, true);
    EXPECT_EQ(button->childAt(0)->shownTexture(), "ui_bg_normal0_0001");
    EXPECT_FALSE(button->filter());
    button->setEnabled(true);
    EXPECT_EQ(button->childAt(0)->shownTexture(), C_Button::NORMAL1);
}

TEST_F(ButtonsTest, labelsComeWithTheirText)
{
    const auto button = put(make<C_Button>("", "ui_bg_box"));
    EXPECT_EQ(button->text(), "");
    button->setText("go");
    ASSERT_TRUE(button->label());
    EXPECT_EQ(button->label()->fontSize(), 20);
    // Offsets lose their fraction towards zero: 3.7 gives 3 and -2.2 gives -2, where rounding down
    // would give -3.
    button->textOffset(3.7, -2.2);
    EXPECT_EQ(button->label()->x(), 3);
    EXPECT_EQ(button->label()->y(), -2);
    // A new width lays the label out again, which drops the offset.
    button->setWidth(160);
    EXPECT_EQ(button->label()->x(), 0);
}

TEST_F(ButtonsTest, rebuildingDropsTheListeners)
{
    const auto button = put(make<C_Button>("old", "ui_bg_box"));
    count(*button, "triggered", triggered);
    button->setSkin("new", C_Button::NORMAL1);
    EXPECT_EQ(button->text(), "new");
    tapAfter(1);
    EXPECT_EQ(triggered, 0);
    // setSkin() has removed the listener along with the old parts, so whoever calls it must listen
    // again.
    count(*button, "triggered", triggered);
    tapAfter(1);
    EXPECT_EQ(triggered, 1);
}

TEST_F(ButtonsTest, theLabelStandsBesideTheIcon)
{
    const auto button = put(make<C_IconButton>("icon", "go", "ui_bg_box"));
    button->setWidth(208);
    EXPECT_EQ(button->icon()->x(), 15);
    EXPECT_EQ(button->icon()->y(), 10);
    // The icon starts at 15 and is 40 wide, so it ends at 55. That leaves 208 - 55 = 153 for the
    // label, which is centred in it.
    const double free = 153 - button->label()->textBounds().width;
    EXPECT_NEAR(button->label()->x(), 55 + free / 2, 1e-9);

    // Here the label follows the icon's edge at the given distance, 55 - 3 = 52, and is not
    // centred.
    const auto close = put(make<C_IconButton>("icon", "go", "ui_bg_box", true, -3));
    EXPECT_EQ(close->label()->x(), 52);
    close->setSkin("stop", C_Button::NORMAL1);
    ASSERT_TRUE(close->icon());
    EXPECT_TRUE(close->icon()->stage());
    EXPECT_EQ(close->label()->x(), 52);
}

TEST_F(ButtonsTest, eachTapTicksOrUnticksTheBox)
{
    const auto box = put(make<C_CheckBox>("agree"));
    count(*box, "triggered", triggered);
    EXPECT_FALSE(box->isSelect());
    tapAfter(1);
    EXPECT_TRUE(box->isSelect());
    // This tap falls into the half second after the first and changes nothing. The next comes 0.6
    // after the first and unticks the box.
    tapAfter(0.3);
    EXPECT_TRUE(box->isSelect());
    tapAfter(0.3);
    EXPECT_FALSE(box->isSelect());
    EXPECT_EQ(triggered, 2);

    tapAfter(1, { 120, 30 });
    EXPECT_FALSE(box->isSelect()) << "Its text is no part of it.";
}

}
