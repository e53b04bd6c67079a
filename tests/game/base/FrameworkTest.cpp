/*
 * Pins down the rules of the shared machinery: the event bus, the model and time managers,
 * components, tweens, held buttons and countdowns. BusTest writes a mark for each listener called,
 * so one string shows the order of a dispatch. The timing tests move a test clock or the scheduler
 * by hand and compare exact moments. Managers are shared by the whole process, so tests use their
 * own names and remove what they registered where it would disturb others.
 */
#include "game/base/Component.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/ModelManager.h"
#include "game/manager/TimeManager.h"
#include "game/utils/Countdown.h"
#include "game/utils/HoldRepeat.h"
#include "platform/app/Clock.h"
#include "platform/app/TestApp.h"
#include "platform/display/Stage.h"
#include "platform/display/Tween.h"

namespace {

class BusTest : public testing::Test {
protected:
    // The mark is written before the extra action runs, so a listener that removes itself still
    // appears in the string.
    BusListener note(String mark, std::function<void()> also = {})
    {
        return BusListener([this, mark, also](const Value&) {
            heard += mark;
            if (also)
                also();
        });
    }
    void dispatch(std::string_view name) { DispatchManager::instance().dispatch(name, {}); }

    DispatchManager& bus = DispatchManager::instance();
    String heard;
};

}

TEST_F(BusTest, skipsTheListenerBehindOneThatRemovesItself)
{
    BusListener first;
    // The listener has to name itself to be removed, so it is declared first and captured by
    // reference.
    first = note("a", [&] { bus.unregisterListener("skip", first); });
    bus.registerListener("skip", first);
    // The second registration is ignored. When "a" leaves place 0, "b" moves into it and the
    // dispatch goes on at place 1 with "c": "ac". The next dispatch finds "b" and "c".
    bus.registerListener("skip", first);
    bus.registerListener("skip", note("b"));
    bus.registerListener("skip", note("c"));
    dispatch("skip");
    EXPECT_EQ(heard, "ac");
    dispatch("skip");
    EXPECT_EQ(heard, "acbc");
}

TEST_F(BusTest, callsAListenerAddedDuringTheDispatch)
{
    bool isAdded = false;
    // The dispatch runs to the current end of the list, not to the end it had at the start. The
    // flag lets only the first call add a listener, or the list would keep growing.
    bus.registerListener("grow", note("a", [&] {
        if (!std::exchange(isAdded, true))
            bus.registerListener("grow", note("new"));
    }));
    bus.registerListener("grow", note("b"));
    dispatch("grow");
    EXPECT_EQ(heard, "abnew");
}

TEST(ModelManager, keepsTheFirstModelOfAnId)
{
    const Ref<ModelBase> first = make<ModelBase>();
    // Registering returns the model that holds the id, so the caller of a second registration gets
    // the first model back.
    EXPECT_EQ(ModelManager::instance().registerModel("twice", first), first);
    EXPECT_EQ(ModelManager::instance().registerModel("twice", make<ModelBase>()), first);
    ModelManager::instance().unregister("twice");
    EXPECT_EQ(ModelManager::instance().getModel("twice"), nullptr);
}

TEST(TimeManager, ticksASecondAfterItsFirstCallbackAndStopsWithTheLast)
{
    Clock::useTestTime(0);
    auto& ticker = TimeManager::instance();
    std::vector<int> ticks;
    // Advancing the clock alone runs nothing; due timers must be fired afterwards.
    const auto pass = [](double ms) {
        Clock::advance(ms);
        Timer::fireDue();
    };
    ticker.registerTick("b", [&](int seconds) { ticks.push_back(seconds); });
    ticker.registerTick("b", [&](int) { ADD_FAILURE() << "The first callback of a name stays."; });
    ticker.registerTick("a", [&](int) { ticks.push_back(-1); });
    // Nothing may come at 999 ms; at 1000 both names tick, and the argument counts the seconds.
    pass(999);
    EXPECT_TRUE(ticks.empty());
    pass(1);
    pass(1000);
    EXPECT_THAT(ticks, testing::ElementsAre(1, -1, 2, -1)) << "In the order of registration.";
    ticker.unregister("a");
    ticker.unregister("b");
    // Removing the last name also ends the timer behind the manager.
    EXPECT_EQ(Timer::liveCount(), 0u);
}

namespace {
// Counts the calls of the two hooks; clear() still hands on to the base so that the normal cleanup
// takes place.
class CountingView final : public Component {
public:
    void init() override { ++inits; }
    void clear() override
    {
        ++clears;
        Component::clear();
    }
    int inits = 0, clears = 0;
};
}

TEST(Component, buildsItselfOnceAndClearsItselfOnce)
{
    const auto stage = make<Stage>();
    const auto view = make<CountingView>();
    stage->addChild(view);
    view->removeFromParent();
    stage->addChild(view);
    view->removeFromParent();
    // Checked before the stage is disposed of, so both counts come from the two rounds of adding
    // and removing alone.
    EXPECT_EQ(view->inits, 1);
    EXPECT_EQ(view->clears, 1);
    stage->dispose();
}

TEST_F(BusTest, takesANewListenerAtTheAddressOfADeadOne)
{
    struct Ear final : Object {
        void hear(const Value&) { ++times; }
        int times = 0;
    };
    std::optional<Ear> place;
    for (int life = 0; life < 2; ++life) {
        // emplace() destroys the first Ear and builds the next in the same storage. A bus that
        // knew listeners by address alone would take the second for a duplicate, and its count
        // would stay 0.
        Ear& ear = place.emplace();
        bus.registerListener("test_address", &ear, &Ear::hear);
        dispatch("test_address");
        EXPECT_EQ(ear.times, 1);
    }
}

TEST(TimeManager, givesTheNameOfADeadCallbackToTheNext)
{
    TestApp app;
    int ticks = 0;
    // The container is a temporary and dies at the end of this statement. A live first callback
    // would keep the name; a dead one must give it up.
    TimeManager::instance().registerTick("test", { make<Container>().get(), [](int) {} });
    TimeManager::instance().registerTick("test", [&](int) { ++ticks; });
    app.run(1.1);
    TimeManager::instance().unregister("test");
    EXPECT_EQ(ticks, 1);
}

TEST(Disposal, endsTheTweensOfAllBelow)
{
    TestApp app;
    const auto parent = make<Container>(), child = make<Container>();
    parent->addChild(child);
    for (const auto& node : { parent, child })
        Tween::to(*node, 1, { { "x", 10 } }, { .repeatCount = 0 });
    // Only the parent is disposed of, yet the child's tween must leave the scheduler too.
    parent->dispose();
    EXPECT_EQ(Scheduler::global().count(), 0u);
}

TEST(HoldRepeat, actsEverFasterUntilItIsStopped)
{
    TestApp app;
    std::vector<int> times;
    int now = 0;
    HoldRepeat hold;
    // The first action comes after 500 ms, the next 280 later and then one every 80. The fourth
    // stops the repeat from within its own callback, and the loop runs on to 2000 to show that no
    // fifth follows.
    hold.start([&] {
        times.push_back(now);
        if (times.size() == 4)
            hold.stop();
    });
    while ((now += 20) < 2000)
        Scheduler::global().advance(0.02);
    EXPECT_THAT(times, testing::ElementsAre(500, 780, 860, 940));
}

TEST(Countdown, showsEachSecondAndEndsOnce)
{
    TestApp app;
    String shown;
    const double end = Clock::sinceStart() + 2000;
    Countdown countdown("left");
    auto earlier = std::make_unique<Countdown>("left");
    countdown.start({ .secondsLeft = [end] { return std::round((end - Clock::sinceStart()) / 1000); },
        .show = [&](const String& time) { shown += time + " "; },
        .onEnd = [&] { shown += "end"; } });
    // The older countdown has the same name and dies after the new one has started; its end must
    // not stop its successor.
    earlier.reset();
    app.run(4);
    EXPECT_EQ(shown, "00:02 00:01 00:00 end");
}
