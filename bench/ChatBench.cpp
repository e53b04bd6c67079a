#include "bench/Measure.h"
#include "game/base/Shorthand.h"
#include "game/view/layer/barrage/BarrageLayer.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/panel/chat/ModelChat.h"
#include "platform/value/Json.h"
#include "standin/ChatHall.h"
#include "tests/journeys/Journey.h"

#include <benchmark/benchmark.h>

// The time of a burst is that of its worst frame.
namespace {

constexpr int kBurst = 1000, kBursts = 10;
// The second limit ends the wait if a burst never arrives.
constexpr int kFramesAfter = 5, kMostFrames = 100'000;

String words(int number)
{
    // The number makes each text of a burst different, so no result for an equal text can be
    // reused.
    return "第" + std::to_string(number) + "句：今晚的灯比昨晚亮，桥头的馄饨还热着，快来。";
}

struct Client final : Journey {
    void TestBody() override { }

    void measureUntil(benchmark::State& state, const std::function<bool()>& hasCome)
    {
        double worst = 0;
        // hasCome() adds 0 or 1. If the burst is there after frame 12, that frame and the four
        // after it bring the count to 5, so frames 1 to 16 are measured. The later ones catch work
        // that is put off.
        for (int frames = 0, after = 0; after < kFramesAfter; after += hasCome()) {
            if (++frames > kMostFrames)
                return state.SkipWithError("The burst did not come.");
            const double begin = threadSeconds();
            app.step();
            worst = std::max(worst, threadSeconds() - begin);
        }
        state.SetIterationTime(worst);
    }

    void chat(benchmark::State& state)
    {
        startGrown();
        tapName("chat");
        waitFor(21615);
        app.run(1);
        const ModelChat::History& history = model<ModelChat>().history(ModelChat::TYPE_ALL_ZONE);
        // Runs on through all bursts: the third ends with 3000. The time of the newest message can
        // therefore match only when the current burst is in.
        int number = 0;
        for (auto _ : state) {
            String burst;
            for (int count = 0; count < kBurst; ++count)
                burst
                    += writeJson(Value::record({ { "method", "chat_all_zone" }, { "s", words(++number) },
                           { "name", "南巷听雨" }, { "uid", "7" }, { "zone", "1-03" }, { "portrait", "A003" },
                           { "border", "ui_bg_head_0000" }, { "vip_lv", 3 }, { "lv", 40 }, { "t", number } }))
                    + "\r\n";
            // Sent in one piece, so that the lines can arrive together and fall into as few frames
            // as possible.
            server.chat().line().send(0, burst);
            measureUntil(state, [&] { return history.back()->time == number; });
        }
        state.counters["kept"] = static_cast<double>(history.size());
    }

    void comments(benchmark::State& state)
    {
        startGrown();
        open("PanelOpenAward");
        // Answers every request from here on with the burst, so the panel is opened first, with
        // the usual replies.
        server.changeReplies([](const String&, const Value&) {
            const Value lines = Value::list();
            for (int number = 0; number < kBurst; ++number)
                lines.push(Value::record({ { "s", words(number) }, { "c_index", number % 4 } }));
            return Value::record({ { "user_msg", lines } });
        });
        BarrageManager& engine = BarrageManager::instance();
        for (auto _ : state) {
            // The condition below is a list that is not empty, so the comments of the round before
            // have to be gone.
            engine.stop();
            app.findAll<BarrageLayer>().at(0)->checkShow();
            measureUntil(state, [&] { return !engine._barrageList.empty(); });
        }
        state.counters["shown"] = engine._stage->childCount();
    }
};

// One client serves all ten bursts; it lives until the end of the statement.
void chatBurst(benchmark::State& state) { Client().chat(state); }
BENCHMARK(chatBurst)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(kBursts);

void commentBurst(benchmark::State& state) { Client().comments(state); }
BENCHMARK(commentBurst)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(kBursts);

}
