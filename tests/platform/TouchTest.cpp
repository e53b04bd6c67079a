/*
 * Feeds touches into a stage and checks which nodes hear them, in which order and with which
 * phases. Touches pushed by touch() are handed out in the next pass(), which heard() runs before
 * it takes the text from the diary. A text such as "button:began1 panel:began1 stage:began1" shows
 * the path from the node that was hit up through its parents. Within a test, a finger that has not
 * ended stays open and shows up in later passes.
 */
#include "TestNodes.h"

namespace {

// The names are picked by the number of the phase, so their order must match that of TouchPhase.
std::string_view phaseName(TouchPhase phase)
{
    static constexpr std::string_view kNames[] { "hover", "began", "moved", "stationary", "ended" };
    return kNames[static_cast<size_t>(phase)];
}

// back(640 x 960) below panel(button 100 x 100 at 50, 50).
class TouchTest : public StageTest {
public:
    TouchTest()
    {
        back->name = "back";
        button->name = "button";
        button->setPosition(50, 50);
        panel->addChild(button);
        stage->addChild(back);
        stage->addChild(panel);
        // These listeners are the first on their nodes, so a handler that a test adds later writes
        // behind the node's own line.
        for (Node* const node :
            std::initializer_list<Node*> { stage.get(), back.get(), panel.get(), button.get() })
            hear(*node);
        stage->pass(0.01, false); // Later passes are no first ones.
    }

    // Writes down the touches on the node, such as "panel:began1"; "panel:-" when there is none on it.
    void hear(Node& node)
    {
        node.on("touch", [this, &node](Event& event) {
            const auto& touches = static_cast<TouchEvent&>(event).touches();
            String line = node.name + ":";
            for (const Ref<Touch>& touch : touches)
                if (touch->isOn(node))
                    line += String(phaseName(touch->phase)) + numberToText(touch->id);
            diary.write(line.ends_with(':') ? line + "-" : line);
        });
    }

    void touch(int id, TouchPhase phase, Point point) { stage->pushTouch(id, phase, point); }
    String heard()
    {
        stage->pass(0.01, false);
        return diary.take();
    }
    // Ends the touch in a pass of its own and drops what was heard of it, so that no open finger
    // changes the next tap.
    String tap(Point point)
    {
        touch(1, TouchPhase::Began, point);
        const String began = heard();
        touch(1, TouchPhase::Ended, point);
        heard();
        return began;
    }

    const Ref<Box> back = make<Box>(640, 960), button = make<Box>(100, 100);
    const Ref<Container> panel = makeGroup("panel");
};

TEST_F(TouchTest, findsTheTopmostNodeThatTakesTouches)
{
    constexpr std::string_view kButton = "button:began1 panel:began1 stage:began1";
    constexpr std::string_view kBack = "back:began1 stage:began1";
    const struct {
        std::string_view title;
        void (*change)(TouchTest&);
        std::string_view heard;
    } cases[] {
        { "as it is", [](TouchTest&) {}, kButton },
        { "alpha plays no part", [](TouchTest& test) { test.panel->setAlpha(0); }, kButton },
        { "hidden nodes take none", [](TouchTest& test) { test.button->setVisible(false); }, kBack },
        { "hidden parents", [](TouchTest& test) { test.panel->setVisible(false); }, kBack },
        { "an untouchable subtree lets it through", [](TouchTest& test) { test.panel->setTouchable(false); },
            kBack },
        { "outside the clip", [](TouchTest& test) { test.panel->setClip(make<ClipRect>(0, 0, 50, 500)); },
            kBack },
        { "inside the clip", [](TouchTest& test) { test.panel->setClip(make<ClipRect>(200, 0, -150, 500)); },
            kButton },
        { "scaled to nothing", [](TouchTest& test) { test.button->setScaleY(0); }, kBack },
        { "mirrored and turned away", [](TouchTest& test) { test.button->setScaleX(-1); }, kBack },
        { "under another node", [](TouchTest& test) { test.stage->addChild(test.back); }, kBack },
        { "nothing there at all", [](TouchTest& test) { test.stage->removeChildren(); }, "stage:began1" },
    };
    // Undoes the case before. Adding back and then panel again restores their order, after the
    // case that raised back as well as in an emptied stage.
    for (const auto& entry : cases) {
        panel->setVisible(true);
        panel->setTouchable(true);
        panel->setClip(nullptr);
        button->setVisible(true);
        button->setScale(1);
        stage->addChild(back);
        stage->addChild(panel);
        entry.change(*this);
        // (100, 100) is the middle of the button, which covers 50 to 150 both ways. The clip from
        // 0 to 50 misses it, the one with width -150 runs from 200 back to 50 and holds it, and a
        // scaleX of -1 turns the button over to -50 to 50.
        EXPECT_EQ(tap({ 100, 100 }), entry.heard) << entry.title;
    }
}

TEST_F(TouchTest, keepsTheTargetUntilTheEnd)
{
    touch(1, TouchPhase::Began, { 60, 70 });
    EXPECT_EQ(heard(), "button:began1 panel:began1 stage:began1");
    Point from, to;
    button->on("touch", [&](Event& event) {
        const auto touch = static_cast<TouchEvent&>(event).touch(*button);
        from = touch->previousPosition(*button);
        to = touch->position(*button);
    });
    // Two moves in one pass come as one. The handler sees the whole way from (60, 70) to (400,
    // 500), which inside the button at (50, 50) is (10, 20) to (350, 450). The button goes on
    // hearing although the finger has left it.
    touch(1, TouchPhase::Moved, { 300, 300 });
    touch(1, TouchPhase::Moved, { 400, 500 });
    EXPECT_EQ(heard(), "button:moved1 panel:moved1 stage:moved1");
    EXPECT_EQ(from, (Point { 10, 20 }));
    EXPECT_EQ(to, (Point { 350, 450 }));
    EXPECT_EQ(heard(), "");
    touch(1, TouchPhase::Ended, { 400, 500 });
    EXPECT_EQ(heard(), "button:ended1 panel:ended1 stage:ended1");
    touch(1, TouchPhase::Moved, { 60, 70 });
    touch(1, TouchPhase::Ended, { 60, 70 });
    EXPECT_EQ(heard(), "");
}

TEST_F(TouchTest, passesOverNodesThatLeftTheStage)
{
    touch(1, TouchPhase::Began, { 60, 70 });
    heard();
    button->removeFromParent(); // A list row that was rebuilt: the list still hears how the touch ends.
    touch(1, TouchPhase::Moved, { 60, 90 });
    EXPECT_EQ(heard(), "panel:moved1 stage:moved1");
    // Disposing the panel in its own handler must not cut the path short: the stage above it still
    // hears the end.
    panel->on("touch", [this](Event&) { panel->removeFromParent(Disposal::Dispose); });
    touch(1, TouchPhase::Ended, { 60, 90 });
    EXPECT_EQ(heard(), "panel:ended1 stage:ended1");
    EXPECT_TRUE(stage->openTouches().empty());
}

TEST_F(TouchTest, tellsSeveralFingersTogether)
{
    touch(1, TouchPhase::Began, { 60, 70 });
    touch(2, TouchPhase::Began, { 80, 70 });
    EXPECT_EQ(heard(), "button:began1began2 panel:began1began2 stage:began1began2");
    touch(3, TouchPhase::Began, { 500, 500 });
    // Nothing changed for the fingers on button and panel, so these hear nothing, while the stage
    // gets its resting fingers along with the new one.
    EXPECT_EQ(heard(), "back:began3 stage:stationary1stationary2began3");
    size_t moving = 0;
    panel->on("touch", [&](Event& event) {
        moving = static_cast<TouchEvent&>(event).touches(*panel, TouchPhase::Moved).size();
    });
    touch(2, TouchPhase::Moved, { 80, 80 });
    touch(3, TouchPhase::Moved, { 500, 510 });
    EXPECT_EQ(heard(),
        "button:stationary1moved2 panel:stationary1moved2 stage:stationary1moved2moved3 back:moved3");
    EXPECT_EQ(moving, 1u);
    touch(2, TouchPhase::Ended, { 80, 80 });
    touch(2, TouchPhase::Began, { 500, 500 }); // In the same pass: told one after the other.
    // Finger 2 has two phases in this pass, so the stage makes two rounds. In the second one
    // finger 1 only rests, and the button is left out.
    EXPECT_EQ(heard(),
        "button:stationary1ended2 panel:stationary1ended2 stage:stationary1ended2stationary3 "
        "back:stationary3began2 stage:stationary1stationary3began2");
}

TEST_F(TouchTest, followsTheMouseWithoutAButton)
{
    touch(0, TouchPhase::Hover, { 60, 70 });
    EXPECT_EQ(heard(), "button:hover0 panel:hover0 stage:hover0");
    touch(0, TouchPhase::Hover, { 500, 500 });
    // Nodes that the pointer has left are told too. Their event holds no touch on them, which
    // hear() writes as "-".
    EXPECT_EQ(heard(), "back:hover0 stage:hover0 button:- panel:-");
    touch(0, TouchPhase::Began, { 500, 500 });
    EXPECT_EQ(heard(), "back:began0 stage:began0");
}

TEST_F(TouchTest, runsHandlersOfANodeBeforeItsParents)
{
    button->on("touch", [this](Event&) { diary.write("second"); });
    EXPECT_EQ(tap({ 60, 70 }), "button:began1 second panel:began1 stage:began1");
    button->on("touch", [](Event& event) { event.stop(); });
    EXPECT_EQ(tap({ 60, 70 }), "button:began1 second");
}

TEST_F(TouchTest, breaksOffWhatWasOpenWhenTheTreeStopped)
{
    touch(1, TouchPhase::Began, { 60, 70 });
    heard();
    std::vector<Point> places;
    button->on("touch", [&](Event& event) {
        const auto touch = static_cast<TouchEvent&>(event).touch(*button);
        EXPECT_TRUE(touch->isBrokenOff);
        places.push_back(touch->global);
    });
    stage->stop();
    // An end pushed while the stage is stopped is not told later. After start() the next pass
    // moves the open touch to (60, 1960), far outside the button that covers 50 to 150, and ends
    // it there, so a handler that looks at the place sees no release on the button.
    touch(1, TouchPhase::Ended, { 60, 70 });
    EXPECT_EQ(heard(), "");
    stage->start();
    EXPECT_EQ(diary.take(), "");
    EXPECT_EQ(heard(), "button:moved1 panel:moved1 stage:moved1 button:ended1 panel:ended1 stage:ended1");
    EXPECT_EQ(places, (std::vector<Point> { { 60, 1960 }, { 60, 1960 } }));
    EXPECT_TRUE(stage->openTouches().empty());
}

TEST_F(TouchTest, letsATreeGoInTheMiddleOfATouch)
{
    const size_t liveBefore = Node::liveCount();
    {
        const auto other = make<Stage>();
        const auto box = make<Box>(100, 100);
        other->addChild(box);
        other->start();
        Ref<Touch> held;
        box->on("touch", [&](Event& event) {
            held = static_cast<TouchEvent&>(event).touch(*box);
            // Disposes the stage while it is handing out the first of two touches, so the round
            // must outlast its own tree.
            other->dispose();
        });
        other->pushTouch(1, TouchPhase::Began, { 5, 5 });
        other->pushTouch(2, TouchPhase::Began, { 5, 5 });
        other->pass(0.1, true);
        EXPECT_TRUE(held);
    }
    // All handles of the block are gone here, so a node still counted would be held by a cycle or
    // a leak.
    EXPECT_EQ(Node::liveCount(), liveBefore);
}

}
