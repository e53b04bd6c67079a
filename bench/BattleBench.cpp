/*
 * Times whole battles in the assembled client, from the reply that starts one to the frame that
 * decides it. Client sets up a battlefield and then either steps it by hand as fast as it goes or
 * leaves it to the window's own loop; Newcomer times just the start of a battle. The benchmarks
 * take their time from these methods and not from the loop around them, so that set-up stays out
 * of the result. Static settings such as ModelFight::ALL_DRAGON and CommandFight::autoMode are
 * shared by whatever client runs, so clients have to follow one another.
 */
#include "bench/Measure.h"
#include "game/data/ModelUser.h"
#include "game/manager/SkeletonManager.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/app/Window.h"
#include "platform/display/DrawList.h"
#include "platform/display/Renderer.h"
#include "tests/journeys/Battlefield.h"

#include <benchmark/benchmark.h>

// Battles of the whole client with the packed content.
namespace {

struct Frames {
    double average = 0, longest = 0; // Seconds.
};

// What the window's own loop did.
struct Paced {
    int frames = 0, pictures = 0;
    double seconds = 0, processorSeconds = 0;
};

class Client final : Battlefield {
public:
    Frames busiestBattle()
    {
        beginBusiest();
        DrawList list;
        Frames frames;
        int count = 0;
        // A new battle has winner 0, so at least one frame is counted and the division below has a
        // divisor.
        for (; fight().winner == 0; ++count) {
            callDragon(count);
            // The dragon's call comes before the clock is read. What it sets off is still paid for
            // in the steps that follow.
            const double start = realSeconds();
            app.step();
            list.clear();
            // Lists what would be drawn without handing it to a renderer, so no driver time enters
            // the result.
            listWindow(list, Stage::current(), nullptr);
            const double seconds = realSeconds() - start;
            // A sum until the loop ends: frames of 2, 3 and 7 ms make 12, and the division by 3
            // leaves 4.
            frames.average += seconds;
            frames.longest = std::max(frames.longest, seconds);
        }
        frames.average /= count;
        return frames;
    }

    // Leaves the battle to the window's loop, in real time, and quits that at its end.
    void watchBusiestBattle(Paced& paced)
    {
        beginBusiest();
        Clock::useRealTime();
        m_passes = Timer::repeating(1, [&paced] { ++paced.pictures; });
        // Both start values are taken once, when the listener is registered, so the set-up is not
        // counted. Each event overwrites the totals, and the last one before the quit leaves the
        // final figures. The listener and the timer write to paced after this method has returned,
        // so it must outlive the client.
        screen().on("frame", [this, &paced, start = realSeconds(), used = processSeconds()](Event&) {
            callDragon(paced.frames++);
            paced.seconds = realSeconds() - start;
            paced.processorSeconds = processSeconds() - used;
            if (fight().winner != 0)
                Application::instance().quit();
        });
    }

    // The setting is static and would otherwise reach the next client's battle: longestBattle()
    // does not set it itself.
    ~Client() override { ModelFight::ALL_DRAGON = 0; }

    // Five against five who outlast the 150 s of three waves, at the usual speed.
    double longestBattle()
    {
        begin(describe(stage(3, R"({"extra_all": {"mul": {"hp0": 1000}}})")));
        CommandFight::autoMode = CommandFight::kAutoFight;
        const double start = realSeconds();
        while (fight().winner == 0)
            app.step();
        return realSeconds() - start;
    }

private:
    // The test fixture leaves this pure; without a body no benchmark could create the class.
    void TestBody() override { }

    // Two lines of five against five with full energy.
    void beginBusiest()
    {
        ModelFight::ALL_DRAGON = 3;
        begin(describe(stage(2, R"({"scene": 1, "extra_all": {"add": {"mpp": 1000}, "mul": {"hp0": 2}}})")));
        CommandFight::autoMode = CommandFight::kAutoFight;
    }

    // Adds the lines to the given settings. A line holds "M07" and two groups, each group a row of
    // five and an empty second row.
    static Value stage(int entries, const char* settings)
    {
        const auto rows = [](const char* prefix, int first) {
            const Value front = Value::list();
            for (int number = first; number < first + 5; ++number)
                front.push(Value::record({ { "id", prefix + std::to_string(number) }, { "lv", 50 },
                    { "star", 3 }, { "rank", 10 }, { "god", 1 } }));
            return Value::list({ front, Value::list() });
        };
        const Value stage = json(settings);
        stage.set("line", Value::list());
        // Entry 0 gets W011 to W015 and A010 to A014, entry 1 W016 to W020 and A015 to A019. Entry
        // 2 goes on to W021 but returns to A010, since the second group alternates between two
        // sets.
        for (int entry = 0; entry < entries; ++entry)
            stage["line"].push(
                Value::list({ "M07", rows("W0", 11 + 5 * entry), rows("A0", 10 + 5 * (entry % 2)) }));
        return stage;
    }

    // Once a second, if one is offered.
    void callDragon(int frame)
    {
        if (frame % Stage::kFrameRate != 0)
            return;
        // The first id that can be found on the screen is used and ends the call, so one skill at
        // most goes off in a second. If none is found, that second passes unused.
        for (const String& id : fight().dragonIdInitList)
            if (app.findName(id))
                return screen().fightUi->dragonSkill(id);
    }

    // A member, so that the timer goes on counting pictures after watchBusiestBattle() has
    // returned.
    Ref<Timer> m_passes;
};

// The first battle after the login, so nothing of it is cached.
class Newcomer final : Journey {
public:
    // All loading and set-up. Frames follow each other at once, so the half second that the curtain is meant
    // to stay counts only with its work.
    double secondsToStart()
    {
        startGrown();
        ModelPVE& campaign = model<ModelPVE>();
        campaign.type = ModelPVE::NORMAL;
        campaign.select = userModel().getCombatById("C1025");
        userModel().setEmbattleId(readJson(R"([["A900", "A001", "A002"], ["A003", "A004"]])").value());
        // The fight data has to exist before the chosen combat can be written into it.
        model<ModelFight>().fightData = make<FightData>();
        model<ModelFight>().fightData->setPVEData(campaign.select);

        // The login and the choice of combat and team are over by now and stay out of the time.
        const double start = realSeconds();
        Game& root = static_cast<Game&>(*ViewManager::instance().root());
        // The reply goes straight to the command, so no request or answer over the network is
        // timed.
        root.command()->serverDispatch("start_fight_normal", readJson(R"({"data": {"seed": 5}})").value());
        // There is no instance until the fight has been built, hence the test for null before its
        // counter is read.
        app.runUntil([] { return CommandFight::instance && CommandFight::instance->actionNum > 0; });
        return realSeconds() - start;
    }

private:
    void TestBody() override { }
};

void averageFrameOfBusiestBattle(benchmark::State& state)
{
    Client client;
    for (auto _ : state)
        state.SetIterationTime(client.busiestBattle().average);
}
// Manual time reports what SetIterationTime() was given. One iteration is one whole battle.
BENCHMARK(averageFrameOfBusiestBattle)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

void longestFrameOfBusiestBattle(benchmark::State& state)
{
    Client client;
    for (auto _ : state)
        state.SetIterationTime(client.busiestBattle().longest);
}
BENCHMARK(longestFrameOfBusiestBattle)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// In the game's own window of 640 x 960, drawn by the software renderer. It needs a display.
void busiestBattleInWindow(benchmark::State& state)
{
    // Set before the window exists, because Mesa reads it when it loads its driver.
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    Paced paced;
    for (auto _ : state) {
        // The client can be created only once the window's loop is up, yet it has to live until
        // that loop has ended, so its place is reserved out here.
        std::optional<Client> client;
        if (runInWindow({}, [&] { client.emplace().watchBusiestBattle(paced); }) != 0)
            return state.SkipWithError("no window");
        state.SetIterationTime(paced.seconds / paced.frames);
    }
    // With 300 frame events, 400 pictures and 12 processor seconds in 10 s this reads 30.0, 40.0
    // and 30.0 ms. Processor time adds up all threads, so it can exceed the real time.
    state.SetLabel(fixedText(paced.frames / paced.seconds, 1) + " frame events and "
        + fixedText(paced.pictures / paced.seconds, 1) + " pictures a second, each picture "
        + fixedText(paced.processorSeconds * 1000 / paced.pictures, 1) + " ms of all cores");
}
BENCHMARK(busiestBattleInWindow)
    ->UseManualTime()
    ->Iterations(1)
    ->Repetitions(1)
    ->Unit(benchmark::kMillisecond);

void battleOf150Seconds(benchmark::State& state)
{
    Client client;
    for (auto _ : state)
        state.SetIterationTime(client.longestBattle());
}
BENCHMARK(battleOf150Seconds)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

void startReplyToFirstTick(benchmark::State& state)
{
    for (auto _ : state) {
        // The cache is a singleton and keeps packages from earlier benchmarks, which would shorten
        // the loading. The loop walks a copy, as clearing may change the list itself.
        SkeletonManager& cache = SkeletonManager::instance();
        for (const String& package : std::deque(cache.packages()))
            cache.clear(package);
        state.SetIterationTime(Newcomer().secondsToStart());
    }
}
BENCHMARK(startReplyToFirstTick)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}
