// A scroll step costs the same however long the list is, and a list at rest costs nothing.
#include "platform/display/Quad.h"
#include "platform/display/Stage.h"
#include "platform/ui/List.h"

#include <benchmark/benchmark.h>

namespace {

class Row final : public ListRow {
public:
    double width() const override { return 600; }
    // Heights differ, so the list cannot count on equal rows: index 0 is 60 high, index 6 is 120
    // and index 7 is 60 again.
    double height() const override { return 60 + mIndex % 7 * 10; }

protected:
    void commitData() override
    {
        // A row can get other data later, so its old parts go first; otherwise they would pile up.
        // Without data it stays empty.
        removeChildren(Disposal::Dispose);
        if (_data)
            for (int part = 0; part < 10; ++part)
                addChild(make<Quad>(50, 50));
    }
};

struct Scene {
    explicit Scene(int count)
    {
        // Filled before the list sees the collection, so set-up does not pay for ten thousand
        // separate changes.
        for (int index = 0; index < count; ++index)
            items->add(index + 1);
        list->setLayout(ListLayout::vertical(5));
        list->setRowFactory([] { return make<Row>(); });
        list->setCollection(items);
        stage->start();
        stage->addChild(list);
        stage->layOut();
    }
    ~Scene() { stage->dispose(); }

    const Ref<Stage> stage = make<Stage>();
    const Ref<Collection> items = make<Collection>();
    const Ref<List> list = make<List>(600, 800);
};

// There and back over the same way in all lists, 7 units a step.
void scrollStep(benchmark::State& state)
{
    const Scene scene(static_cast<int>(state.range(0)));
    const double middle = scene.list->maxScrollY() / 2;
    double place = 0, step = 7;
    for (auto _ : state) {
        // place climbs by 7 to 2002, turns, falls to -7 and turns again. The 100 rows alone are
        // 8950 high, which leaves enough room around the middle of a list that shows 800.
        place += step;
        if (place > 2000 || place < 0)
            step = -step;
        scene.list->setScrollY(middle + place);
    }
    // Tells how many rows the list holds at the end, for comparison between the two lengths.
    state.counters["rows"] = scene.list->content().childCount();
}
BENCHMARK(scrollStep)->Arg(100)->Arg(10'000);

void restingPass(benchmark::State& state)
{
    const Scene scene(10'000);
    for (auto _ : state) {
        // Nothing has changed since the round before, so this is the price of finding that out.
        scene.stage->pass(1.0 / 30, true);
        scene.stage->layOut();
    }
}
BENCHMARK(restingPass);

void append(benchmark::State& state)
{
    const Scene scene(10'000);
    // No layout follows, so the time is that of the collection and of what the list does at once.
    for (auto _ : state)
        scene.items->add(1);
}
// The collection grows from 10,000 to 20,000 items. A fixed count keeps that growth the same in
// each run.
BENCHMARK(append)->Iterations(10'000);

}
