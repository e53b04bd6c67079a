/*
 * Checks the message box: when it answers, when it ignores taps, what it replaces and what it
 * leaves behind. Tests open a box through views.showAlert, tap it by position or by caption and
 * let time run, because opening and closing take part of a second. Callbacks made by note() write
 * into the string heard, so one comparison shows which were called, in what order and with what
 * arguments.
 */
#include "game/event/MainEvent.h"
#include "game/view/control/C_Alert.h"
#include "game/view/control/C_HtmlText.h"
#include "platform/display/Quad.h"
#include "platform/native/NativeLayer.h"
#include "platform/native/TextInput.h"
#include "tests/game/PanelTest.h"

namespace {

class MessageBoxTest : public PanelTest {
protected:
    MessageBoxTest()
    {
        // The captions of the first and second button, by which the tests find them on screen.
        game.returnMsg = Value::record({ { "20045", "好" }, { "20060", "不" } });
        plain("PanelBag", PanelBase::PANEL_TWO);
        plain("PanelChat", PanelBase::PANEL_THREE);
        plain("PanelPay", PanelBase::PANEL_THREE);
    }
    // The callback writes to the fixture through this, so it must not be called after the test has
    // ended.
    Value note(const String& mark)
    {
        return Value::function([this, mark](std::span<const Value> arguments) {
            heard += mark;
            for (const Value& argument : arguments)
                heard += argument.toText();
            return Value();
        });
    }
    void show(const String& text, const Value& buttons = {}, const Value& fun = {})
    {
        views.showAlert("", text, buttons, fun);
        // Long enough for the box to have opened; before that it ignores taps.
        app.run(0.5);
    }

    static constexpr Point kInBox { 320, 480 }, kOutside { 320, 100 };
    String heard;
};

}

TEST_F(MessageBoxTest, callsBackOnceItHasGone)
{
    const Value answer = Value::record({ { "fun", note("a") }, { "args", Value::list({ 1, 2 }) } });
    // The second record is empty, which still makes a button, with the default caption.
    show("?", Value::list({ answer, Value::record() }), note("!"));
    EXPECT_TRUE(app.findText("不"));
    ASSERT_TRUE(app.tapText("好"));
    // The tap only starts the closing. The callbacks run once the box has gone: first the one of
    // the button with its arguments 1 and 2, then the one of the whole box.
    EXPECT_EQ(heard, "");
    app.run(0.4);
    EXPECT_EQ(heard, "a12!");
    EXPECT_FALSE(app.findText("?"));
}

TEST_F(MessageBoxTest, theSecondHalfOfADoubleTapDoesNotAnswer)
{
    // Not through show(), which would wait until the box accepts taps. At 0.2 seconds the button
    // can be found but does not answer; at 0.6 it does.
    views.showAlert("", "pay?", Value::list({ Value::record({ { "fun", note("paid") } }) }));
    app.run(0.2);
    ASSERT_TRUE(app.tapText("好"));
    app.run(0.4);
    EXPECT_EQ(heard, "");
    ASSERT_TRUE(app.tapText("好"));
    app.run(0.4);
    EXPECT_EQ(heard, "paid");
}

TEST_F(MessageBoxTest, aNewOneSilentlyTakesThePlaceOfTheOpenOne)
{
    show("first", {}, note("first"));
    show("second", {}, note("second"));
    EXPECT_FALSE(app.findText("first"));
    // A box without buttons closes by a tap on itself, not by one beside it. The callback of the
    // replaced box is never called.
    app.tap(kOutside);
    app.run(0.5);
    EXPECT_TRUE(app.findText("second"));
    app.tap(kInBox);
    app.run(0.5);
    EXPECT_FALSE(app.findText("second"));
    EXPECT_EQ(heard, "second");
}

TEST_F(MessageBoxTest, leavesNothingInTheWay)
{
    int taps = 0;
    // Fills the stage beneath everything else, so it counts the touches that nothing above has
    // caught.
    const auto below = make<Quad>(640, 960);
    root->addChildAt(below, 0);
    below->on(TouchEvent::kType, EventCallback([&](Event& event) {
        taps += static_cast<TouchEvent&>(event).touch(*below, TouchPhase::Ended) != nullptr;
    }));

    Value shown;
    // Kept in a variable because off needs the same callback again. It has to be removed, since
    // the layer outlives this test and the callback writes to a local.
    const EventCallback shell([&](Event& event) { shown = event.data; });
    NativeLayer::instance().root().on(MainEvent::EVENT_NET_ERROR, shell);
    // With the city off the stage and no captions loaded, the message goes out as an event that
    // carries its text and the callback of its button.
    city->removeFromParent();
    game.returnMsg = {};
    show("no texts yet", Value::list({ Value::record({ { "fun", note("again") } }) }));
    NativeLayer::instance().root().off(MainEvent::EVENT_NET_ERROR, shell);
    // The receiver of the event has to make this call; up to here nothing has answered.
    shown["fun"].call();
    EXPECT_EQ(heard, "again");
    EXPECT_EQ(shown["content"], "no texts yet");
    app.tap(kInBox);
    EXPECT_EQ(taps, 1) << "The shell shows the message.";
}

TEST_F(MessageBoxTest, aLongTextOfTheServerFits)
{
    String text;
    // The sign takes 3 bytes in UTF-8 and size() counts bytes, so this makes 150 characters.
    while (text.size() < 3 * 150)
        text += "灯";
    show(text);
    const auto labels = app.findAll<C_HtmlText>();
    // Only the message itself is such a label, so the first one is the right one to measure.
    ASSERT_EQ(labels.size(), 1U);
    EXPECT_LE(labels[0]->textBounds().height, labels[0]->height());
}

TEST_F(MessageBoxTest, goesAlsoWhenABattleClearsItsLayerMeanwhile)
{
    show("go?", Value::list({ Value::record({ { "fun", note("go") } }) }));
    ASSERT_TRUE(app.tapText("好"));
    // Clears the layer while the box is still closing. The rest of the closing must cope with that
    // and put nothing back.
    city->clear();
    app.run(0.5);
    EXPECT_EQ(city->childCount(), 0);
}

TEST_F(MessageBoxTest, hidesTextInputsThatWouldShowThrough)
{
    const auto input = make<TextInput>(100, 30, 20, 0, 0);
    NativeLayer::instance().root().addChild(input);
    // The steps build on each other, so their order can't be changed. The input shows only while
    // PanelChat is on top: closing the message over PanelPay is not enough, as the pop-up still
    // covers the panel.
    const struct {
        const char* what;
        std::function<void()> act;
        bool isShown;
    } steps[] = {
        { "a panel with inputs", [&] { views.showPanel("PanelChat"); }, true },
        { "a message over it", [&] { show("?", Value::list({ Value::record() })); }, false },
        { "the message closes", [&] { views.closeAlert(); }, true },
        { "a panel without", [&] { views.showPanel("PanelBag"); }, false },
        { "back", [&] { views.closePanel("PanelBag"); }, true },
        { "a pop-up over it", [&] { views.showPanel("PanelPay"); }, false },
        { "a message over that", [&] { show("?"); }, false },
        { "it closes", [&] { views.closeAlert(); }, false },
        { "the pop-up closes", [&] { views.closePanel("PanelPay"); }, true },
    };
    for (const auto& step : steps) {
        step.act();
        app.run(0.5);
        EXPECT_EQ(input->visible(), step.isShown) << step.what;
    }
    // The native layer is shared between tests and would keep the input.
    input->removeFromParent();
}
