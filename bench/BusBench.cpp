/*
 * Sets ten direct method calls against one event that the DispatchManager passes to ten listeners.
 * The listeners do the same work on the same data in both, so the difference is the cost of the
 * bus.
 */
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"

#include <benchmark/benchmark.h>

namespace {

class View final : public Object {
public:
    // Reads what the event tells, as every listener does.
    [[gnu::noinline]] void update(const Value& data) { benchmark::DoNotOptimize(data["tag"].toBool()); }
};

struct Views {
    Views()
    {
        for (auto& view : all)
            view = make<View>();
    }
    std::array<Ref<View>, 10> all;
    const Value data = Value::record({ { "id", "tag_task" }, { "tag", true } });
};

void callTen(benchmark::State& state)
{
    const Views views;
    for (auto _ : state)
        for (const auto& view : views.all)
            view->update(views.data);
}
BENCHMARK(callTen)->Unit(benchmark::kNanosecond);

void dispatchToTen(benchmark::State& state)
{
    // The bus is given plain pointers and nothing is unregistered here, so the views have to stay
    // alive after the function returns.
    static const Views views; // Runs again and again, and a listener counts once.
    DispatchManager& bus = DispatchManager::instance();
    // Seven other events get a listener too, so the bus has to find UPDATE_TAG among several.
    for (const std::string_view other :
        { MainEvent::UPDATE_HEAD, MainEvent::UPDATE_BAG, MainEvent::UPDATE_LVUP, MainEvent::SHOW_REWARD,
            MainEvent::EXIT_GAME, MainEvent::PAY_UPDATE, MainEvent::SAVE_TEAM })
        bus.registerListener(other, views.all[0].get(), &View::update);
    for (const auto& view : views.all)
        bus.registerListener(MainEvent::UPDATE_TAG, view.get(), &View::update);
    for (auto _ : state)
        bus.dispatch(MainEvent::UPDATE_TAG, views.data);
}
BENCHMARK(dispatchToTen)->Unit(benchmark::kNanosecond);

}
