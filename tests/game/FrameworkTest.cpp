/*
 * Pins down the behaviour of the event bus, the model and time managers and the life cycle of a
 * component, including effects that depend on order. The bus tests record who was called as a
 * string of marks, so one comparison checks both the calls and their order. The managers are
 * singletons, so a test that leaves something registered must use a name of its own or remove it
 * at the end.
 */
#include "game/base/Component.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/ModelManager.h"
#include "game/manager/TimeManager.h"
#include "platform/app/Clock.h"
#include "platform/display/Stage.h"

namespace {

class BusTest : public testing::Test {
protected:
    // Makes a listener that adds its mark and then runs the optional action, so the mark is
    // recorded even if the action changes the listeners.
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
    // Declared before it is assigned, because its own action has to refer to it.
    BusListener first;
    first = note("a", [&] { bus.unregisterListener("skip", first); });
    bus.registerListener("skip", first);
    // The second registration must count once. From a, b, c the first call removes a, b moves into
    // its place and the walk goes on with c: "ac". The next dispatch finds b and c, which makes
    // "acbc".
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
    bus.registerListener("grow", note("a", [&] {
        // The flag lets only the first call add a listener, so further dispatches wouldn't pile up
        // more.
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
    EXPECT_EQ(ModelManager::instance().registerModel("twice", first), first);
    // The second model is dropped, and the caller gets the first one back.
    EXPECT_EQ(ModelManager::instance().registerModel("twice", make<ModelBase>()), first);
    ModelManager::instance().unregister("twice");
    EXPECT_EQ(ModelManager::instance().getModel("twice"), nullptr);
}

TEST(TimeManager, ticksASecondAfterItsFirstCallbackAndStopsWithTheLast)
{
    Clock::useTestTime(0);
    auto& ticker = TimeManager::instance();
    std::vector<int> ticks;
    const auto pass = [](double ms) {
        Clock::advance(ms);
        Timer::fireDue();
    };
    ticker.registerTick("a", [&](int seconds) { ticks.push_back(seconds); });
    ticker.registerTick("a", [&](int) { ADD_FAILURE() << "The first callback of a name stays."; });
    // Nothing is due at 999 ms; the next millisecond brings the first tick, and another full
    // second the second.
    pass(999);
    EXPECT_TRUE(ticks.empty());
    pass(1);
    pass(1000);
    EXPECT_EQ(ticks.size(), 2u);
    ticker.unregister("a");
    // Removing the last callback must also end the timer behind it.
    EXPECT_EQ(Timer::liveCount(), 0u);
}

namespace {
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
    // Removed without disposal, so the same view can return to the stage. The return must neither
    // build it again nor clear it a second time.
    view->removeFromParent();
    stage->addChild(view);
    view->removeFromParent();
    EXPECT_EQ(view->inits, 1);
    EXPECT_EQ(view->clears, 1);
    stage->dispose();
}
