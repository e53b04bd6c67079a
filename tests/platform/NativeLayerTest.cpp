/*
 * Puts nodes on the native layer above a running tree, sends touches through TestApp, and reads
 * from a diary who heard them and in which order. The ground of the tree fills 640 by 960 and
 * notes "touch:tree", so an empty text means that the layer kept the touch to itself. The last
 * tests leave touches aside and check that a web view and a host service bear owners who dispose
 * of them or call them again from inside an event.
 */
#include "platform/native/NativeLayer.h"

#include "TestNodes.h"

#include "platform/app/TestApp.h"
#include "platform/display/Quad.h"
#include "platform/native/HostService.h"
#include "platform/native/TextInput.h"
#include "platform/native/WebView.h"

namespace {

// A tree whose ground writes down its touches, and the layer above it.
struct NativeLayerTest : testing::Test {
    NativeLayerTest()
    {
        app.startStage([this] {
            const auto ground = make<Quad>(640, 960);
            ground->name = "tree";
            diary.listen(*ground, "touch");
            const auto tree = make<Container>();
            tree->addChild(ground);
            return tree;
        });
        app.step();
        root.name = "root";
    }

    Ref<Quad> add(Container& parent, const char* name, Rect place)
    {
        const auto quad = make<Quad>(place.width, place.height);
        quad->setPosition(place.x, place.y);
        quad->name = name;
        parent.addChild(quad);
        return quad;
    }
    void hearPointer(Node& node)
    {
        for (const auto type : { PointerEvent::kPress, PointerEvent::kRelease, PointerEvent::kClick,
                 PointerEvent::kEnter, PointerEvent::kLeave })
            diary.listen(node, type);
    }
    // Sends one phase, runs a step and takes the diary's text, which empties it, so the result
    // belongs to this touch alone.
    String touch(TouchPhase phase, Point point)
    {
        app.touch(0, phase, point);
        app.step();
        return diary.take();
    }

    TestApp app;
    EventDiary diary;
    NativeSprite& root = NativeLayer::instance().root();
};

TEST_F(NativeLayerTest, whatIsPressedOnTheLayerNeverReachesTheTree)
{
    const auto unseen = add(root, "unseen", { 0, 0, 100, 100 });
    // Fully transparent, the quad still takes the press.
    unseen->setAlpha(0);
    // The pressed node is gone at once, yet the rest of this touch stays with the layer. The next
    // one at the same place goes to the tree.
    root.on(PointerEvent::kPress, [&](Event&) { unseen->removeFromParent(); });
    EXPECT_EQ(touch(TouchPhase::Began, { 50, 50 }), "");
    EXPECT_EQ(touch(TouchPhase::Moved, { 300, 300 }), "");
    EXPECT_EQ(touch(TouchPhase::Ended, { 300, 300 }), "");
    EXPECT_EQ(touch(TouchPhase::Began, { 50, 50 }), "touch:tree");
}

TEST_F(NativeLayerTest, pointersBubbleUntilTheyAreStopped)
{
    const auto button = make<NativeSprite>();
    button->name = "button";
    const auto label = add(*button, "label", { 0, 0, 100, 40 });
    // Not listened to: what the icon gets shows in the entries of the button and the root, to
    // which it bubbles. Hence both note a leave and an enter when the pointer goes from label to
    // icon.
    add(*button, "icon", { 0, 40, 100, 40 });
    root.addChild(button);
    hearPointer(*label);
    hearPointer(*button);
    hearPointer(root);

    EXPECT_EQ(touch(TouchPhase::Began, { 50, 20 }),
        "enter:label enter:button enter:root press:label press:button press:root");
    // Released on another part of the button: a click on what holds both.
    EXPECT_EQ(touch(TouchPhase::Ended, { 50, 60 }),
        "leave:label leave:button leave:root enter:button enter:root release:button release:root "
        "click:button click:root");

    button->on(PointerEvent::kPress, [](Event& event) { event.stop(); });
    // The children no longer count as targets, so the button is hit itself, and its stopped press
    // does not reach the root.
    button->setChildrenTakeInput(false);
    // Moves the pointer over the button beforehand, so that the entering is not mixed into the
    // next result.
    touch(TouchPhase::Hover, { 50, 20 });
    EXPECT_EQ(touch(TouchPhase::Began, { 50, 20 }), "press:button");
    // Released outside the button, so there is a release on the root but no click.
    EXPECT_EQ(touch(TouchPhase::Ended, { 300, 300 }), "leave:button leave:root release:root");

    button->setTouchable(false);
    // With the button passed over, the root still hears the press, but the layer does not keep it
    // from the tree.
    EXPECT_EQ(touch(TouchPhase::Began, { 50, 20 }), "press:root touch:tree");
}

TEST_F(NativeLayerTest, whatIsPressedWhenTheWindowLosesTheFocusIsBrokenOff)
{
    const auto loseFocus = [this] {
        Application::instance().focusLost();
        app.step();
        return diary.take();
    };
    std::vector<bool> endings;
    // Collects how touches end: true stands for one that was broken off and not released by the
    // finger.
    Stage::current()->on("touch", [&](Event& event) {
        if (const auto touch = static_cast<TouchEvent&>(event).touch(*Stage::current(), TouchPhase::Ended))
            endings.push_back(touch->isBrokenOff);
    });
    touch(TouchPhase::Hover, { 300, 300 });
    // Nothing is pressed, only hovered, so there is nothing to break off.
    EXPECT_EQ(loseFocus(), "");
    touch(TouchPhase::Began, { 300, 300 });
    EXPECT_EQ(loseFocus(), "touch:tree touch:tree");
    EXPECT_EQ(touch(TouchPhase::Ended, { 300, 300 }), ""); // It may still come.
    // One ending in all: the tree heard two touch events, and the release that came afterwards
    // added none.
    EXPECT_THAT(endings, testing::ElementsAre(true));

    const auto field = make<TextInput>(200, 40, 25, 10, 10);
    root.addChild(field);
    touch(TouchPhase::Began, { 50, 20 });
    loseFocus();
    // The field keeps the focus within the application, but the press on it is over: the pointer
    // reaches the tree again.
    EXPECT_TRUE(field->hasFocus());
    EXPECT_EQ(touch(TouchPhase::Hover, { 300, 300 }), "touch:tree");
    EXPECT_EQ(touch(TouchPhase::Began, { 300, 300 }), "touch:tree");
}

TEST_F(NativeLayerTest, livesWithoutARunningTree)
{
    Stage::current()->stop();
    const auto node = add(root, "node", { 0, 0, 10, 10 });
    for (const char* const type : { "frame", "removed" })
        diary.listen(*node, type);
    diary.listen(root, "main_event");
    app.step();
    Stage::current()->dispose();
    Stage::setCurrent(nullptr);
    app.step();
    // One frame while the stage was stopped and one with no stage at all; the layer does not
    // depend on either.
    EXPECT_EQ(diary.take(), "frame:node frame:node");
    root.removeChildren();
    root.raise("main_event");
    app.step();
    EXPECT_EQ(diary.take(), "removed:node main_event:root");
}

TEST_F(NativeLayerTest, aWebViewTellsItsOwnerWhatHappensAndMayEndInTheMidstOfIt)
{
    const auto view = make<WebView>("https://example.org/rules", Rect { 20, 100, 600, 700 });
    for (const auto type : { WebView::kCompleted, WebView::kLocationChanged, WebView::kFailed })
        view->on(type, [&](Event& event) { diary.write(event.type + ":" + view->address()); });
    view->tellCompleted();
    // Added after the listener that writes, so the change is noted before the view is disposed of.
    // The second completion then finds nobody to tell.
    view->on(WebView::kLocationChanged, [&](Event&) { view->dispose(); });
    view->tellLocation("https://example.org/?return_game=1");
    view->tellCompleted();
    EXPECT_EQ(diary.take(),
        "completed:https://example.org/rules location_changed:https://example.org/?return_game=1");
}

TEST_F(NativeLayerTest, withoutAnEngineAPageOpensInTheBrowser)
{
    const auto view = make<WebView>("https://example.org/rules", Rect { 20, 100, 600, 700 });
    // The owner shows the view only on completion, so a missing engine has to be told as
    // completion too, or the button to be tapped would not be on the screen.
    view->on(WebView::kCompleted, [&](Event&) { root.addChild(view); });
    view->tellNoEngine();
    EXPECT_TRUE(app.tapText("打开浏览器"));
    EXPECT_THAT(app.recorded.openedAddresses, testing::ElementsAre("https://example.org/rules"));
}

TEST_F(NativeLayerTest, aServiceThatRefusesAThousandLoginsNeitherNestsNorBlocks)
{
    const auto service = make<HostService>("account", Value::record({ { "LOGIN", "login" } }));
    HostService::add(service);
    // Reports the refusal from inside the operation, before call() has returned its own answer.
    service->setOperation("login", [&](const Value&, const HostService::Result&) -> Value {
        service->report("login", Value::record({ { "code", 1 }, { "level", "error" } }));
        return "asked";
    });
    int refused = 0, depth = 0;
    service->on("login", [&](Event& event) {
        EXPECT_EQ(event.data["code"], 1);
        // The listener asks again from inside the event. Were the report delivered at once, the
        // depth would reach 2 and grow with each refusal.
        EXPECT_EQ(++depth, 1);
        if (++refused < 1000)
            HostService::find("account")->call("login");
        --depth;
    });
    EXPECT_EQ(HostService::find("account")->call(service->constant("LOGIN").toText()), "asked");
    // The call has returned and the report is still waiting for the loop.
    EXPECT_EQ(refused, 0);
    app.run(40);
    EXPECT_EQ(refused, 1000);
    // The first call and 999 from the listener, which stops asking at the thousandth refusal.
    EXPECT_EQ(app.recorded.serviceCalls.size(), 1000u);
    EXPECT_FALSE(HostService::find("push"));
}

}
