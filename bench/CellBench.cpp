// The fullest screens of cells and figures, with the packed content.
#include "bench/Measure.h"
#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Loop.h"
#include "platform/display/Renderer.h"
#include "platform/display/Stage.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonClock.h"
#include "tests/journeys/Journey.h"

#include <benchmark/benchmark.h>

namespace {

constexpr double kFrame = 1.0 / 30;

// Logs in on construction. items() and heroes() read their ids from the tables of the game model,
// so a client has to exist before they are called.
struct Client final : Journey {
    Client() { startGrown(); }
    void TestBody() override { }
};

std::vector<Value> items(int count)
{
    const std::vector<String> lines = gameModel().cfg_Equip.keys();
    std::vector<Value> result;
    for (int i = 0; i < count; ++i) {
        const auto item
            = make<EquipData>(lines[static_cast<size_t>(i % 8)] + "0" + std::to_string(i % 9 + 1), i);
        result.push_back(Value::owning(item));
    }
    return result;
}

std::vector<Value> heroes(int count)
{
    const std::vector<String> ids = gameModel().cfg_Avatar.keys();
    std::vector<Value> result;
    for (int i = 0; i < count; ++i) {
        // Starts over when the table is shorter than the count: with 20 ids, hero 25 gets the id
        // at index 5. The table must not be empty.
        const String& id = ids[static_cast<size_t>(i) % ids.size()];
        result.push_back(Value::owning(
            make<AvatarData>(Value::record({ { "id", id }, { "lv", 40 }, { "star", 7 }, { "rank", 6 } }))));
    }
    return result;
}

// A list of 200 items, five in a row, up to the moment when it could be drawn.
void openBag(benchmark::State& state)
{
    Client client;
    const auto bag = make<Collection>();
    for (const Value& item : items(200))
        bag->add(item);
    // A stage apart from the client's own, so that the passes below reach just what is added here.
    const auto stage = make<Stage>(kWidth, kHeight);
    stage->start();
    for (auto _ : state) {
        const auto list = make<List>(5 * ItemCell::kSize + 20, 700);
        list->setLayout(PanelBase::tiledRowsLayout());
        stage->addChild(list);
        list->setRows([] { return make<ItemEquip>(); }, bag);
        stage->pass(kFrame, true);
        stage->layOut();
        // Read while the list still has its rows. It tells how many cells were made for the 200
        // items, to set against the 200 of buildTwoHundredItems.
        state.counters["cells"] = static_cast<double>(list->rows().size());
        // Removal lies inside the timing and leaves the stage empty for the next round.
        list->removeFromParent(Disposal::Dispose);
    }
    stage->dispose();
}
BENCHMARK(openBag)->Unit(benchmark::kMillisecond);

// The same without a list's help: all cells at once.
void buildTwoHundredItems(benchmark::State& state)
{
    Client client;
    const std::vector<Value> bag = items(200);
    const auto stage = make<Stage>(kWidth, kHeight);
    stage->start();
    for (auto _ : state) {
        const auto page = make<Container>();
        stage->addChild(page);
        for (const Value& item : bag) {
            const auto cell = make<ItemEquip>();
            page->addChild(cell);
            // Data comes after the cell has joined the stage, so the cost of filling a cell that
            // is already in the tree is included.
            cell->setData(item);
        }
        stage->pass(kFrame, true);
        stage->layOut();
        page->removeFromParent(Disposal::Dispose);
    }
    stage->dispose();
}
BENCHMARK(buildTwoHundredItems)->Unit(benchmark::kMillisecond);

// Half of the cells items, half heroes, and ten figures that play, up to the moment when the frame is handed
// to the driver, which drops it.
void restingScreen(benchmark::State& state)
{
    Client client;
    SDL_Window* const window = openWindow();
    const SDL_GLContext context = SDL_GL_CreateContext(window);
    if (!context)
        return state.SkipWithError(SDL_GetError());
    {
        // The block ends the renderer while the context that its GL objects belong to still
        // exists.
        Renderer renderer;
        const auto stage = make<Stage>(kWidth, kHeight);
        stage->start();
        int place = 0;
        const auto add = [&](const Ref<ItemCell>& cell, const Value& data) {
            // Six cells to a row: place 13 is column 1 of row 2, at 100, 192. Sixty cells make ten
            // rows of 96, the full height of 960.
            cell->setPosition(place % 6 * 100, place / 6 * 96);
            ++place;
            stage->addChild(cell);
            cell->setData(data);
        };
        for (const Value& item : items(30))
            add(make<ItemEquip>(), item);
        for (const Value& hero : heroes(30)) {
            const auto icon = make<ItemIcon>();
            add(icon, hero);
            // add() has given the icon its hero by now.
            icon->showStarAndLv();
        }
        for (int i = 0; i < 10; ++i)
            stage->addChild(Tools::getWarrior("A001", i * 60, 900));
        // Loading finishes through the loop. Without the wait the first measured frames would
        // carry that work, or lack the figures.
        Loop::instance().settle(5000); // For the figure's package.
        Loop::instance().deliver();
        for (auto _ : state) {
            // The figures move by a fixed frame, not by real time, so a slow machine plays the
            // same poses as a fast one.
            SkeletonClock::global().advance(kFrame);
            stage->pass(kFrame, true);
            renderer.drawFrame(stage.get(), nullptr, kWidth, kHeight);
        }
        state.counters["quads"] = renderer.counts().quads;
        // Disposed while renderer and context are still there.
        stage->dispose();
    }
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
}
BENCHMARK(restingScreen)->Unit(benchmark::kMillisecond);

}
