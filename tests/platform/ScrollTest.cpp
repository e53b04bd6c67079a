/*
 * Drives a scrolling view with simulated touches, wheel turns and time, and checks its position,
 * its state and the events it sends. The fixture puts the view on a stage and lays it out before
 * the diary listens; the tests then feed input and compare scrollY, isScrolling and the diary's
 * text. Taking that text also empties the diary, so a later check sees just what came since. The
 * content is 700 units taller than the view, so 700 is the far end wherever a test leaves it as it
 * is.
 */
#include "TestNodes.h"

#include "platform/app/TestApp.h"
#include "platform/display/Tween.h"
#include "platform/ui/ScrollContainer.h"

namespace {

// A view of 200 x 300 on a content of 200 x 1000, at 100, 100.
class Scroll : public testing::Test {
protected:
    Scroll()
    {
        view->setPosition(100, 100);
        view->addChild(make<Box>(200, 1000, "box"));
        app.startStage([this] {
            const auto root = make<Container>();
            root->addChild(view);
            return root;
        });
        // The first layout sends a scrolled event of its own, so this step has to come before the
        // diary listens; otherwise that event would head the text the tests compare.
        app.step();
        for (const std::string_view type :
            { ScrollContainer::kDragStarted, ScrollContainer::kScrolled, ScrollContainer::kEnded })
            diary.listen(*view, type);
    }
    void press(double y) { touch(TouchPhase::Began, y); }
    void move(double y) { touch(TouchPhase::Moved, y); }
    void lift(double y) { touch(TouchPhase::Ended, y); }
    void touch(TouchPhase phase, double y)
    {
        app.touch(0, phase, { 150, y });
        app.step();
    }
    void rest() { app.run(0.2); } // A finger that rests before it lifts throws nothing.

    TestApp app;
    EventDiary diary;
    const Ref<ScrollContainer> view = make<ScrollContainer>(200, 300);
};

}

TEST_F(Scroll, takesPositionsWithoutALayoutPass)
{
    // It is on no stage, so the range must follow from the children without a step. The box ends
    // at 100 + 400.4 = 500.4, which less the view's 300 leaves 200.4; with snapping this is
    // rounded up to 201.
    const auto fresh = make<ScrollContainer>(200, 300);
    const auto box = make<Box>(50, 400.4);
    box->setPosition(0, 100);
    fresh->addChild(box);
    EXPECT_DOUBLE_EQ(fresh->maxScrollY(), 200.4);
    fresh->setSnapsToUnits(true);
    EXPECT_EQ(fresh->maxScrollY(), 201);
    struct Case {
        double asked, shown;
    };
    for (const Case& test : { Case { 50.4, 50 }, { 201.5, 201 }, { 1000, 201 }, { -5, 0 }, { NAN, 0 } }) {
        fresh->setScrollY(test.asked);
        EXPECT_EQ(fresh->scrollY(), test.shown) << test.asked;
        EXPECT_EQ(fresh->content().y(), -test.shown);
    }
    // From the far end the content is exchanged for a shorter one: 350 - 300 leaves a range of 50,
    // and the old position must be pulled back to it.
    fresh->setScrollY(201);
    fresh->removeChild(*box);
    fresh->addChild(make<Box>(10, 350));
    EXPECT_EQ(fresh->maxScrollY(), 50);
    EXPECT_EQ(fresh->scrollY(), 50);
}

TEST_F(Scroll, tellsItsFirstLayoutAndNeverInsideTheAddingCall)
{
    const auto fresh = make<ScrollContainer>(200, 300);
    diary.listen(*fresh, ScrollContainer::kScrolled);
    Stage::current()->addChild(fresh);
    fresh->addChild(make<Box>(10, 10)); // All of it fits.
    EXPECT_EQ(diary.take(), "");
    app.step();
    app.step();
    EXPECT_EQ(diary.take(), "scrolled:");
}

TEST_F(Scroll, beginsADragAtTenUnits)
{
    press(300);
    move(291);
    EXPECT_FALSE(view->isScrolling());
    EXPECT_EQ(diary.take(), "");
    move(290);
    EXPECT_TRUE(view->isScrolling());
    // The ten units that start a drag are not scrolled: counting begins at 290, so 240 gives 50
    // and not 60.
    move(240);
    EXPECT_EQ(view->scrollY(), 50);
    EXPECT_EQ(diary.take(), "drag started: scrolled:");
    rest();
    lift(240);
    EXPECT_FALSE(view->isScrolling());
    EXPECT_EQ(diary.take(), "ended:");
}

TEST_F(Scroll, scrollsWhileEverybodyHearsTheEndOfTheDrag)
{
    String heard;
    // Each of the two listeners adds one letter when the finger lifts, so "ss" means that both
    // still saw the view scrolling; its state may drop only after they have heard the event.
    for (Node* const node :
        { &view->content().childAt(0)->topmost(), static_cast<Node*>(view->content().childAt(0)) })
        node->on("touch", [&](Event& event) {
            for (const auto& touch : static_cast<TouchEvent&>(event).touches())
                if (touch->phase == TouchPhase::Ended)
                    heard += view->isScrolling() ? "s" : "-";
        });
    press(300);
    move(200);
    rest();
    lift(200);
    EXPECT_EQ(heard, "ss");
    EXPECT_FALSE(view->isScrolling());
    press(300);
    lift(300);
    EXPECT_EQ(heard, "ss--");
}

TEST_F(Scroll, glidesAfterAReleaseAndAnotherTouchStopsIt)
{
    press(350);
    for (double y = 320; y >= 200; y -= 30)
        move(y);
    lift(200);
    const double released = view->scrollY();
    app.step();
    EXPECT_GT(view->scrollY(), released + 5);
    EXPECT_TRUE(view->isScrolling());
    // The new touch holds the glide without ending it: isScrolling stays true until this finger
    // lifts too, and only then comes the ended event.
    press(200);
    const double held = view->scrollY();
    rest();
    EXPECT_EQ(view->scrollY(), held);
    EXPECT_TRUE(view->isScrolling());
    diary.take();
    lift(200);
    EXPECT_FALSE(view->isScrolling());
    EXPECT_EQ(diary.take(), "ended:");
}

TEST_F(Scroll, comesBackFromBeyondItsEdges)
{
    struct Case {
        bool isElastic;
        double from, to, end;
    };
    // Each drag pulls 200 units past an end. Elastic content follows by more than 20 and is still
    // on its way back after the lift; otherwise it stays at its end and rests at once.
    for (const Case& test : { Case { true, 150, 350, 0 }, { false, 150, 350, 0 }, { true, 350, 150, 700 } }) {
        view->setElasticEdges(test.isElastic);
        view->setScrollY(test.end);
        press(test.from);
        move(test.to);
        EXPECT_EQ(std::abs(view->scrollY() - test.end) > 20, test.isElastic);
        rest();
        lift(test.to);
        EXPECT_EQ(view->isScrolling(), test.isElastic);
        app.run(1);
        EXPECT_EQ(view->scrollY(), test.end);
        EXPECT_FALSE(view->isScrolling());
    }
}

TEST_F(Scroll, swingsOverAnEdgeAndStaysWithinTheViewAtAnyStep)
{
    // The same throw towards the end at 700 is followed in fine and in very long steps. At 1000
    // the view, 300 high, would show none of the content; no step may carry it that far.
    for (const double step : { 1.0 / 60, 1.0 / 30, 0.5, 5.0 }) {
        view->setScrollY(600);
        press(390);
        for (double y = 350; y >= 110; y -= 60)
            move(y);
        lift(110);
        double greatest = 0;
        for (double time = 0; time < 10; time += step) {
            app.step(step);
            greatest = std::max(greatest, view->scrollY());
        }
        EXPECT_LT(greatest, 1000) << step;
        EXPECT_EQ(view->scrollY(), 700) << step;
        EXPECT_FALSE(view->isScrolling()) << step;
    }
}

TEST_F(Scroll, dragsOnlyWhereItsPolicyLetsIt)
{
    struct Case {
        ScrollPolicy policy;
        double height;
        bool scrolls;
    };
    for (const Case& test : { Case { ScrollPolicy::Auto, 1000, true }, { ScrollPolicy::Auto, 200, false },
             { ScrollPolicy::On, 200, true }, { ScrollPolicy::Off, 1000, false } }) {
        view->setVerticalPolicy(test.policy);
        // A scale of 0.2 makes the box 200 high, which fits in the view's 300: Auto then refuses
        // the drag, while On takes it even with nowhere to go.
        view->content().childAt(0)->setScaleY(test.height / 1000);
        press(300);
        move(250);
        EXPECT_EQ(view->isScrolling(), test.scrolls) << test.height;
        rest();
        lift(250);
        app.run(1);
    }
    view->content().childAt(0)->setScaleY(1);
    view->setVerticalPolicy(ScrollPolicy::Off);
    view->setTouchable(false);
    view->setScrollY(70);
    EXPECT_EQ(view->scrollY(), 70);
}

TEST_F(Scroll, takesDragsInGapsButLeavesWhatLiesOutsideAlone)
{
    view->content().childAt(0)->setTouchable(false);
    press(300);
    EXPECT_EQ(app.find<Container>("")->stage()->openTouches().front()->target, view);
    lift(300);
    press(420);
    EXPECT_NE(Stage::current()->openTouches().front()->target, view);
    lift(420);
}

TEST_F(Scroll, leavesADragAcrossToTheOneAround)
{
    const auto inner = make<ScrollContainer>(200, 100);
    inner->addChild(make<Box>(900, 100));
    view->addChild(inner);
    app.touch(0, TouchPhase::Began, { 250, 150 });
    app.step();
    app.touch(0, TouchPhase::Moved, { 238, 120 }); // Mostly up.
    app.step();
    EXPECT_TRUE(view->isScrolling());
    EXPECT_FALSE(inner->isScrolling());
    app.touch(0, TouchPhase::Moved, { 150, 120 }); // One finger moves one container.
    app.step();
    EXPECT_EQ(inner->scrollX(), 0);
    app.touch(0, TouchPhase::Ended, { 150, 120 });
    app.run(2);

    // Back at the top, the inner view lies under the finger again. A move of 50 across now belongs
    // to it and scrolls 50 - 10 = 40.
    view->setScrollY(0);
    app.touch(0, TouchPhase::Began, { 250, 150 });
    app.step();
    app.touch(0, TouchPhase::Moved, { 200, 150 });
    app.step();
    EXPECT_EQ(inner->scrollX(), 40);
    EXPECT_FALSE(view->isScrolling());
}

TEST_F(Scroll, movesOverATimeAndByTweens)
{
    view->scrollTo(0, 400, 0.3);
    app.run(0.1);
    EXPECT_GT(view->scrollY(), 0);
    EXPECT_LT(view->scrollY(), 400);
    app.run(0.3);
    EXPECT_EQ(view->scrollY(), 400);
    Tween::to(*view, 0.3, { { "scrollY", 100 } });
    app.run(0.4);
    EXPECT_EQ(view->scrollY(), 100);
}

TEST_F(Scroll, followsTheWheelUnderTheMouse)
{
    const auto inner = make<ScrollContainer>(200, 100);
    inner->addChild(make<Box>(200, 150));
    view->addChild(inner);
    // A notch moves 80 units over a short time, hence the run before each check. The inner view
    // covers 100 to 200 on the stage and has a range of 150 - 100 = 50, so its first notch stops
    // there and the remaining 30 are not passed outwards.
    const auto turn = [this](double y, int notches) {
        Application::instance().scroll({ 150, y }, 0, notches);
        app.run(0.3);
    };
    turn(350, 1);
    EXPECT_EQ(view->scrollY(), 80);
    view->setScrollY(0);
    turn(150, 1); // The inner one first; at its end the outer one.
    EXPECT_EQ(inner->scrollY(), 50);
    EXPECT_EQ(view->scrollY(), 0);
    turn(150, 1);
    EXPECT_EQ(view->scrollY(), 80);
    view->setVerticalPolicy(ScrollPolicy::Off);
    turn(350, 1);
    EXPECT_EQ(view->scrollY(), 80);
}

TEST_F(Scroll, tellsOfContentThatGrowsByItself)
{
    diary.take();
    app.run(0.2);
    EXPECT_EQ(diary.take(), "");
    view->content().childAt(0)->setScaleY(2);
    app.step();
    EXPECT_EQ(diary.take(), "scrolled:");
}

TEST_F(Scroll, stopsWhenItLeavesOrItsTouchBreaksOff)
{
    press(300);
    move(200);
    Stage::current()->stop();
    Stage::current()->start();
    app.step();
    EXPECT_EQ(view->scrollY(), 90); // Not a thousand units further.
    EXPECT_FALSE(view->isScrolling());

    press(300);
    move(250);
    // Taken before the removal, to put the view back under the same parent while the finger is
    // still down; that must not revive the drag.
    const Ref<Container> parent = view->parent();
    view->removeFromParent();
    EXPECT_FALSE(view->isScrolling());
    parent->addChild(view);
    lift(250);
    EXPECT_FALSE(view->isScrolling());
}

TEST_F(Scroll, canBeFilledAgainAfterDisposal)
{
    view->setScrollY(200);
    view->dispose();
    EXPECT_EQ(view->maxScrollY(), 0);
    EXPECT_EQ(view->scrollY(), 0);
    // The old range and position are gone, but the view still takes touches: 50 units less the 10
    // that start a drag give 40.
    view->addChild(make<Box>(200, 500));
    press(300);
    move(250);
    EXPECT_EQ(view->scrollY(), 40);
}
