/*
 * These tests open alerts over a running test app and check what still reaches the stage behind
 * them. The fixture counts the touch and key events that arrive there, and the buttons write to
 * `pressed`. Input goes in through the app, and step() lets it take effect before the counters are
 * read.
 */
#include "platform/native/Alert.h"

#include "platform/app/TestApp.h"
#include "platform/native/TextInput.h"

namespace {

struct AlertTest : testing::Test {
    AlertTest()
    {
        // The stage has to be started first, because the listener below is put on
        // Stage::current().
        app.startStage();
        Stage::current()->on("touch", [this](Event&) { ++touches; });
        Application::instance().on(Application::kKeyDown, [this](Event&) { ++keys; });
    }
    std::vector<Alert::Button> buttons()
    {
        return { { "取消", [this] { pressed += "cancel "; } }, { "确定", [this] { pressed += "ok "; } } };
    }

    TestApp app;
    String pressed;
    int touches = 0, keys = 0;
};

TEST_F(AlertTest, takesAllInputUntilAButtonIsPressed)
{
    const auto input = make<TextInput>(200, 40, 25, 10, 10);
    NativeLayer::instance().root().addChild(input);
    input->takeFocus();
    make<Alert>("提示", "确定要离开灯城吗？", buttons())->open();
    app.tap(Point { 5, 5 });
    app.pressKey(KeyCode::Space);
    app.type("x");
    app.step();
    // The tap lands beside the buttons, and the input had the focus before the alert opened.
    // Neither the stage, the key listener nor the input may notice anything.
    EXPECT_EQ(touches + keys, 0);
    EXPECT_EQ(input->text(), "");

    EXPECT_TRUE(app.tapText("确定"));
    app.step();
    EXPECT_EQ(pressed, "ok ");
    EXPECT_FALSE(NativeLayer::instance().hasAlert());
    app.tap(Point { 5, 500 });
    app.pressKey(KeyCode::Space);
    // Once the alert is gone a tap counts twice, for its beginning and its end.
    EXPECT_EQ(touches, 2);
    EXPECT_EQ(keys, 1);
}

TEST_F(AlertTest, breaksOffTheTouchesUnderWay)
{
    std::vector<bool> endings;
    Stage::current()->on("touch", [&](Event& event) {
        if (const auto touch = static_cast<TouchEvent&>(event).touch(*Stage::current(), TouchPhase::Ended))
            endings.push_back(touch->isBrokenOff);
    });
    app.touch(0, TouchPhase::Began, { 5, 500 });
    app.step();
    make<Alert>("", "确定要离开灯城吗？", buttons())->open();
    app.step();
    EXPECT_THAT(endings, testing::ElementsAre(true));
    // The stage has been told that the touch ended, broken off. From here the same finger must
    // stay silent, though it still moves and lifts.
    touches = 0;
    app.touch(0, TouchPhase::Moved, { 5, 510 });
    app.step();
    app.touch(0, TouchPhase::Ended, { 5, 510 });
    app.step();
    EXPECT_EQ(touches, 0);
}

TEST_F(AlertTest, keepsALongTextAndItsButtonsInTheWindow)
{
    String text;
    for (int line = 0; line < 30; ++line)
        text += "夜幕降临，灯城的长街亮起万盏灯火。";
    make<Alert>("", text, buttons())->open();
    app.step();
    // The window shrinks while the alert is open, so it has to be laid out anew and not just when
    // it opens.
    app.system.windowSize = { 400, 600 };
    app.step();
    const Node* const button = app.findText("取消");
    ASSERT_TRUE(button);
    EXPECT_LT(button->bounds(button->stage()).bottom(), 600);
}

TEST_F(AlertTest, isWrittenDownInTests)
{
    Alert::show("", "退出游戏？", buttons());
    ASSERT_EQ(app.recorded.alerts.size(), 1u);
    EXPECT_EQ(app.recorded.alerts[0].text, "退出游戏？");
    // Alert::show() leaves a record in the test app, and pressAlert() runs the action of the
    // button by its index: 0 is the cancelling one.
    EXPECT_TRUE(app.pressAlert(0));
    EXPECT_EQ(pressed, "cancel ");
}

}
