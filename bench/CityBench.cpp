/*
 * Times a frame of the busy city scene: one step of the client and the listing of its picture,
 * with no renderer behind it. The scene first runs for a simulated minute, so that the crowd is
 * complete before anything is measured.
 */
#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "platform/display/DrawList.h"
#include "platform/display/Painter.h"
#include "tests/journeys/Journey.h"

#include <benchmark/benchmark.h>

namespace {

constexpr double kUntilAllHaveCome = 60; // Seconds

struct Client final : Journey {
    void TestBody() override { }

    // The player walks to and fro among all visitors, and the thief is there.
    void measure(benchmark::State& state)
    {
        startGrown();
        const Ref<RoleScene> scene = app.findAll<RoleScene>().at(0);
        const auto step = [&] {
            // A new walk starts when the last one has ended. With a scene 2000 wide, a player at 0
            // is sent to 2000 and one at 2000 back to 0, so the measured frames include walking.
            if (!scene->avatar().target) {
                const double width = gameModel().sceneWidth;
                scene->moveTo(scene->avatar().x() < width / 2 ? width : 0, 150, RoleScene::Marker::Shown);
            }
            app.step();
        };
        // Counts simulated seconds; the steps follow each other without waiting.
        for (double seconds = 0; seconds < kUntilAllHaveCome; seconds += TestApp::kFrameSeconds)
            step();
        scene->addSneak();
        DrawList list;
        for (auto _ : state) {
            step();
            list.clear();
            Painter(list).drawNode(*Stage::current());
            list.finish();
        }
        state.counters["figures"] = static_cast<double>(app.findAll<ItemRole>().size());
    }
};

void cityFrame(benchmark::State& state) { Client().measure(state); }
BENCHMARK(cityFrame)->Unit(benchmark::kMicrosecond);

}
