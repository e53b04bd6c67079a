/*
 * Tests the harness that the other tests drive the application with: the order of work in a step,
 * the way of touches and keys, activation, quitting, and what is left once it is gone. Input goes
 * to the top layer first and reaches the stage or the application only if it is not taken there.
 * Most tests collect what handlers were told in one text and compare it whole, so order and
 * repetition count as well. The harness replaces global state while it lives, which is why the
 * last two tests create it in a scope of their own.
 */
#include "platform/app/TestApp.h"

#include "platform/app/Loop.h"
#include "platform/display/Quad.h"
#include "platform/display/Tween.h"
#include "platform/file/Files.h"

namespace {

// Takes the touches of a part of the window, as the native layer does.
class Cover final : public TopLayer {
public:
    // The application is given a plain pointer to this object, and the destructor takes it back. A
    // cover therefore has to go before the application does.
    explicit Cover(Rect area)
        : m_area(area)
    {
        Application::instance().setTopLayer(this);
    }
    ~Cover() override { Application::instance().setTopLayer(nullptr); }

    void pass(double, bool) override { }
    Node* node() override { return nullptr; }
    bool touch(int, TouchPhase phase, Point point) override
    {
        // Only the beginning of a touch is judged by the area, and later phases by isOpen alone.
        // The answer is worked out before the area is emptied, so the press that closes the cover
        // still counts as taken.
        const bool isTaken = phase == TouchPhase::Began ? m_area.contains(point) : isOpen;
        if (phase == TouchPhase::Began && closesWhenPressed)
            m_area = {};
        return isTaken;
    }
    bool key(KeyEvent& event) override { return event.code == 'A'; }
    bool typed(const String&) override { return false; }
    bool composing(const String&, int) override { return false; }
    bool scrolled(Point, double, double) override { return false; }
    bool wantsHandCursor(Point) override { return false; }

    bool closesWhenPressed = false;
    bool isOpen = true;

private:
    Rect m_area;
};

struct TestAppTest : testing::Test {
    Ref<Quad> addQuad(const char* name, Rect place)
    {
        const auto quad = make<Quad>(place.width, place.height, 0xFF0000);
        quad->name = name;
        quad->setPosition(place.x, place.y);
        // Holds a plain pointer, as a counted reference to the quad in its own handler would keep
        // it alive for good. A begin is written as "name+", an end as "name-", and other phases as
        // the name alone.
        quad->on(TouchEvent::kType, [this, node = quad.get()](Event& event) {
            for (const Ref<Touch>& touch : static_cast<TouchEvent&>(event).touches())
                seen += node->name
                    + (touch->phase == TouchPhase::Began        ? "+"
                            : touch->phase == TouchPhase::Ended ? "-"
                                                                : "");
        });
        stage.addChild(quad);
        return quad;
    }

    // Has to stand before the stage, which is a reference obtained from it, as members are
    // initialized in this order.
    TestApp app { { .windowSize = { 320, 480 } } };
    Stage& stage = app.startStage();
    String seen;
};

}

TEST_F(TestAppTest, aStepDeliversThenFiresThenTouchesThenMoves)
{
    String order;
    const auto quad = addQuad("q", { 0, 0, 50, 50 });
    quad->on("frame", [&](Event& event) { order += "frame" + event.data.toText() + " "; });
    quad->on(TouchEvent::kType, [&](Event&) { order += "touch "; });
    Tween::to(*quad, 0.25, { { "x", 10.0 } }, { .onComplete = [&] { order += "tween "; } });
    // Timers count in milliseconds, steps and tweens in seconds, so the timer, the tween and the
    // step of 0.25 all come due together. The handlers are set up in another order than the
    // expected one, so the order can only come from the step.
    Timer::once(250, [&] { order += "timer "; });
    Loop::instance().post([&] { order += "answer "; });
    app.touch(0, TouchPhase::Began, { 5, 5 });
    app.step(0.25);
    EXPECT_EQ(order, "answer timer touch tween frame0.25 ");
    EXPECT_EQ(quad->x(), 10);
}

TEST_F(TestAppTest, tapsWhatShowsAndSaysWhatIsCovered)
{
    const auto low = addQuad("low", { 10, 10, 100, 100 });
    const auto high = addQuad("high", { 10, 10, 100, 100 });
    LogCapture::begin();
    // Both quads lie on the same spot and the later one is on top. A refused tap sends no touch at
    // all, as the text compared at the end shows, and the log names the quad that is in the way.
    EXPECT_FALSE(app.tapName("low"));
    EXPECT_FALSE(app.tapName("nobody"));
    LogCapture::end();
    EXPECT_THAT(String(LogCapture::text()), testing::HasSubstr("reaches quad high"));
    EXPECT_TRUE(app.tapName("high"));
    high->setVisible(false);
    EXPECT_TRUE(app.tapName("low"));
    EXPECT_EQ(seen, "high+high-low+low-");
    EXPECT_THAT(app.dump(), testing::HasSubstr("quad high [10 10 100 100] hidden\n"));
}

TEST_F(TestAppTest, aTouchThatBeganOnTheTopLayerNeverReachesTheTree)
{
    addQuad("q", { 0, 0, 320, 480 });
    Cover cover({ 0, 0, 100, 100 });
    cover.closesWhenPressed = true;
    app.touch(0, TouchPhase::Began, { 50, 50 });
    app.step();
    // From here on the cover no longer takes the later phases. They still must not reach the quad,
    // because the layer on which a touch began keeps it to its end.
    cover.isOpen = false;
    app.touch(0, TouchPhase::Moved, { 200, 200 });
    app.touch(0, TouchPhase::Ended, { 200, 200 });
    app.step();
    EXPECT_EQ(seen, "");
    // A new touch is judged afresh, and by now the area is empty.
    app.tap(Point { 50, 50 });
    EXPECT_EQ(seen, "q+q-");
}

TEST_F(TestAppTest, keysReachTheApplicationUnlessTheTopLayerTakesThem)
{
    // An empty area takes no touches, but the key 'A' is still taken.
    Cover cover({});
    Application& application = Application::instance();
    application.on(Application::kKeyDown, [&](Event& event) {
        seen += std::to_string(static_cast<KeyEvent&>(event).code) + " ";
        // The text has 4 characters after F1, 13 after the first Back and 22 after the second.
        // Only the second is cancelled, so the first minimizes the application and the second does
        // not.
        if (seen.size() > 18)
            event.cancel();
    });
    app.pressKey('A');
    app.pressKey(KeyCode::F1);
    app.pressKey(KeyCode::Back);
    EXPECT_TRUE(app.isMinimized);
    app.isMinimized = false;
    app.pressKey(KeyCode::Back);
    EXPECT_EQ(seen, "112 16777238 16777238 ");
    EXPECT_FALSE(app.isMinimized);
}

TEST_F(TestAppTest, quittingCanBeRefusedAndActivationIsToldOnce)
{
    Application& application = Application::instance();
    application.on(Application::kDeactivated, [&](Event&) { seen += "off "; });
    application.on(Application::kActivated, [&](Event&) { seen += "on "; });
    // The application is active already, so this tells nothing, and neither does the second of the
    // two calls with false.
    app.setActive(true);
    app.setActive(false);
    app.setActive(false);
    app.setActive(true);
    app.step();
    EXPECT_EQ(seen, "off on ");

    application.setKeepAwake(true);
    for (const bool isActive : { false, true }) {
        app.setActive(isActive);
        app.step();
        // The wish to stay awake is kept while inactive, but takes effect only while active.
        EXPECT_EQ(app.keepsAwake, isActive);
    }

    // Kept in a variable because off() needs the same callback that on() was given.
    const EventCallback refuse = [](Event& event) { event.cancel(); };
    application.on(Application::kQuitAsked, refuse);
    application.askToQuit();
    app.step();
    EXPECT_FALSE(application.isQuitting());
    application.off(Application::kQuitAsked, refuse);
    application.askToQuit();
    app.step();
    EXPECT_TRUE(application.isQuitting());
}

TEST_F(TestAppTest, onlyWebAddressesAreOpened)
{
    Application& application = Application::instance();
    // The scheme decides, in capitals or not. The harness records the addresses that pass.
    for (const char* address :
        { "https://a.example/?x=1", "file:///etc/passwd", "javascript:1", "HTTP://b.example", "--help", "" })
        application.openAddress(address);
    EXPECT_THAT(
        app.recorded.openedAddresses, testing::ElementsAre("https://a.example/?x=1", "HTTP://b.example"));
}

TEST(TestApp, leavesNothingBehind)
{
    {
        TestApp first;
    } // The native layer stands from then on.
    // Counted only after a first harness has come and gone, as what it leaves standing would
    // otherwise look like a leak.
    const auto before = TestApp::counts();
    {
        TestApp app;
        Stage& stage = app.startStage();
        const auto quad = make<Quad>(10, 10, 0);
        stage.addChild(quad);
        quad->on("frame", [](Event&) {});
        // The tween and the timer are still running when the scope ends, so it is the harness that
        // has to clear them away.
        Tween::to(*quad, 5, { { "x", 10.0 } });
        Timer::repeating(10, [] {});
        app.step();
    }
    EXPECT_EQ(TestApp::counts(), before);
}

TEST(TestApp, whatIsStoredGoesWithTheTest)
{
    // While a harness lives, the storage root points to a folder of its own, which is deleted with
    // it, and the usual one is put back.
    const auto usual = Files::folder(FileRoot::Storage);
    std::filesystem::path folder;
    {
        TestApp app;
        folder = Files::folder(FileRoot::Storage);
        EXPECT_TRUE(Files::writeText("app-storage:/a/b.txt", "kept"));
        EXPECT_TRUE(std::filesystem::exists(folder / "a/b.txt"));
    }
    EXPECT_FALSE(std::filesystem::exists(folder));
    EXPECT_EQ(Files::folder(FileRoot::Storage), usual);
}
