/*
 * Drives a pager, a slider and a picker inside a test app and checks which events they raise, in
 * which order and with which state. show() puts the control below a new root and runs one step;
 * after that the tests call the control or send touches, and step the app to let time pass.
 */
#include "TestNodes.h"

#include "platform/app/TestApp.h"
#include "platform/ui/Pager.h"
#include "platform/ui/Picker.h"
#include "platform/ui/Slider.h"

namespace {

class Controls : public testing::Test {
protected:
    void show(const Ref<Node>& node)
    {
        app.startStage([node] {
            const auto root = make<Container>();
            root->addChild(node);
            return root;
        });
        app.step();
    }

    // Declared before the app and so destroyed after it: handlers may still write while the app
    // goes down.
    EventDiary diary;
    TestApp app;
};

}

TEST_F(Controls, pagerTellsOfMovesButNotOfJumps)
{
    const auto pager = make<Pager>(200, 100);
    for (int page = 0; page < 4; ++page)
        pager->addChild(make<Box>(200, 100));
    pager->on(
        Pager::kMoveStarted, [&](Event&) { diary.write("start" + std::to_string(pager->pageIndex())); });
    pager->on(
        Pager::kMoveCompleted, [&](Event&) { diary.write("end" + std::to_string(pager->pageIndex())); });
    pager->jumpTo(2); // Right after filling.
    // Where the current page stands on the stage: 0 once it has arrived, more while it still
    // slides in from the right.
    const auto left = [&] { return pager->pageAt(pager->pageIndex())->toGlobal({ 0, 0 }).x; };
    EXPECT_EQ(left(), 0);
    show(pager);
    EXPECT_EQ(diary.take(), "");

    pager->moveTo(3);
    app.step();
    EXPECT_GT(left(), 0);
    // A move that is cut short is completed first, while the index is still 3, and only then does
    // the new one start.
    pager->moveTo(0);
    EXPECT_EQ(diary.take(), "start3 end3 start0");
    app.step();
    pager->jumpTo(1);
    EXPECT_EQ(diary.take(), "end0");
    EXPECT_EQ(left(), 0);
    pager->moveTo(9);
    app.run(0.4);
    EXPECT_EQ(left(), 0);
    EXPECT_EQ(diary.take(), "start3 end3");
    pager->moveTo(3);
    EXPECT_EQ(diary.take(), "");
    pager->removeChild(*pager->pageAt(3));
    EXPECT_EQ(pager->pageIndex(), 2);
    EXPECT_EQ(left(), 0);
}

TEST_F(Controls, sliderKeepsToItsStepsAndTellsNewValues)
{
    const auto slider = make<Slider>(220, 40, make<Box>(100, 10), make<Box>(20, 40),
        SliderRange { .least = 0.5, .greatest = 2, .step = 0.05 });
    slider->setMargin(10);
    slider->on(Slider::kChange, [&](Event&) { diary.write(fixedText(slider->value(), 2)); });
    show(slider);
    struct Case {
        double value, held;
    };
    // 1.02 snaps back to 1, and NAN leaves 0.5, so neither changes the value and neither is told.
    for (const Case& test : { Case { 1, 1 }, { 1.02, 1 }, { 9, 2 }, { -9, 0.5 }, { NAN, 0.5 } }) {
        slider->setValue(test.value);
        EXPECT_DOUBLE_EQ(slider->value(), test.held) << test.value;
    }
    EXPECT_EQ(diary.take(), "1.00 2.00 0.50");

    const auto dragOver = [&] {
        // Touching at 10 gives 0.5, which is held already. 110 is the middle, (0.5 + 2) / 2 =
        // 1.25, and 400 is past the end and gives 2. The release at 110 counts as a position too.
        for (const double x : { 10, 110, 400 }) {
            app.touch(0, x == 10 ? TouchPhase::Began : TouchPhase::Moved, { x, 20 });
            app.step();
        }
        app.touch(0, TouchPhase::Ended, { 110, 20 });
        app.step();
    };
    dragOver();
    EXPECT_EQ(diary.take(), "1.25 2.00 1.25");
    EXPECT_EQ(slider->thumb()->x(), 100);
    slider->setValue(0.5);
    diary.take();
    slider->setLive(false);
    dragOver();
    EXPECT_EQ(diary.take(), "1.25");
}

TEST_F(Controls, pickerDropsAListAndCloses)
{
    const auto button = make<Box>(200, 40);
    const auto picker = make<Picker>(button);
    picker->setPosition(100, 100);
    picker->setItems(Value::list({ "ann", "bea", "cid" }));
    for (const std::string_view type : { Picker::kOpened, Picker::kClosed, Picker::kChange })
        diary.listen(*picker, type);
    show(picker);
    EXPECT_EQ(picker->selectedIndex(), -1);
    ASSERT_TRUE(app.tap(*button));
    EXPECT_EQ(diary.take(), "opened:");
    app.tap({ 600, 900 });
    EXPECT_EQ(diary.take(), "closed:");
    EXPECT_EQ(picker->selectedIndex(), -1);
    for (int round = 0; round < 2; ++round) { // The same one again counts as picked.
        ASSERT_TRUE(app.tap(*button));
        ASSERT_TRUE(app.tapText("bea"));
        EXPECT_EQ(diary.take(), "opened: closed: change:");
    }
    EXPECT_EQ(picker->selectedItem(), Value("bea"));
    picker->open();
    picker->removeFromParent(Disposal::Dispose);
    // Only the root is left: the open list must go with its picker.
    EXPECT_EQ(Stage::current()->childCount(), 1);
}
