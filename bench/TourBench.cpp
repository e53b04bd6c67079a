#include "bench/Measure.h"
#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Loop.h"
#include "platform/app/Memory.h"
#include "platform/app/Window.h"
#include "platform/display/DrawList.h"
#include "platform/display/Painter.h"
#include "platform/display/Renderer.h"
#include "tests/journeys/Tour.h"

#include <SDL.h>
#include <benchmark/benchmark.h>
#include <fstream>
#include <malloc.h>

// The grown player enters the city and goes through all screens. LANTERNWARD_EACH prints the figure of each
// screen or round.
namespace {

constexpr int kSettlingFrames = 20, kMostFrames = 600;
constexpr int kRounds = 20;
constexpr int kPicturesPerPass = 3; // The tour takes long strides.
constexpr double kRestSeconds = 10; // In the city, after each round.
constexpr double kBetweenPicturesMs = 2000;

const bool printsEach = std::getenv("LANTERNWARD_EACH");

// "VmRSS" is what is resident, "VmHWM" its peak.
double megabytes(const String& field)
{
    std::ifstream status("/proc/self/status");
    double kilobytes = 0;
    for (String word; status >> word;)
        if (word == field + ":")
            status >> kilobytes;
    return kilobytes / 1024;
}

// Into the game's window.
void draw()
{
    const Point size = Application::instance().windowSize();
    Renderer::current()->drawFrame(Stage::current(), Application::instance().topLayer()->node(),
        static_cast<int>(size.x), static_cast<int>(size.y));
    SDL_GL_SwapWindow(SDL_GL_GetCurrentWindow());
}

struct Opening {
    double seconds;
    const char* screen;
};

struct Memory {
    double first, last, peak; // MB
};

class Client final : Tour {
public:
    // In real time, with the server's and the workers' share. Frames follow each other at once.
    std::optional<double> secondsToCity()
    {
        startToLogin();
        server.withPlayer([](Player& player) {
            player.begin(kAccount, "1-12");
            player.grow();
            player.syn();
        });
        const double begin = realSeconds();
        if (!app.tapText(text(kEnterText))
            || !app.runUntil([this] { return gameModel().waiting.empty() && isInCity(); }))
            return {};
        listStage();
        return realSeconds() - begin;
    }

    std::optional<Opening> slowestOpening()
    {
        startTour();
        Opening slowest {};
        for (const Stop& stop : stops()) {
            const std::optional<double> seconds = approach(stop) ? secondsToOpen(stop) : std::nullopt;
            if (!seconds || !goHome())
                return {};
            if (printsEach)
                std::fprintf(stderr, "%6.2f ms  %s\n", *seconds * 1000, stop.name);
            if (*seconds > slowest.seconds)
                slowest = { *seconds, stop.name };
        }
        return slowest;
    }

    // The stand-in lives in this process and counts too. Each screen is drawn, and now and then what lies
    // between.
    std::optional<Memory> memoryOverRounds()
    {
        startTour();
        const Ref<Timer> pictures = Timer::repeating(kBetweenPicturesMs, &draw);
        // The renderer drops unused layers and textures by its count of pictures, so empty ones stand for
        // those left out.
        const Ref<Timer> blanks = Timer::repeating(1, [] {
            for (int blank = 0; blank < kPicturesPerPass; ++blank)
                Renderer::current()->drawFrame(nullptr, nullptr, 1, 1);
        });
        Memory memory {};
        for (int round = 1; round <= kRounds; ++round) {
            for (const Stop& stop : stops()) {
                if (!visit(stop))
                    return {};
                draw();
                if (!goHome())
                    return {};
            }
            if (!visit(stop("Battle")))
                return {};
            fightToEnd();
            if (!goHome())
                return {};
            app.run(kRestSeconds);
            memory.last = megabytes("VmRSS");
            if (round == 1)
                memory.first = memory.last;
            if (printsEach)
                std::fprintf(stderr, "%6.1f MB, %.1f of them allocated, %zu textures  round %d\n",
                    memory.last, mallinfo2().uordblks / 0x1p20, TestApp::counts().textures, round);
        }
        memory.peak = megabytes("VmHWM");
        return memory;
    }

private:
    void TestBody() override { }

    // Texts are set and their letters made only when they are listed.
    void listStage()
    {
        m_list.clear();
        Painter(m_list).drawNode(*Stage::current());
        m_list.finish();
    }

    // The most that the game's thread works between two pictures, from the tap until the screen has settled.
    std::optional<double> secondsToOpen(const Stop& stop)
    {
        double longest = 0;
        const auto timed = [&](const std::function<bool()>& deed) {
            const double begin = threadSeconds();
            if (!deed())
                return false;
            listStage();
            longest = std::max(longest, threadSeconds() - begin);
            return true;
        };
        const Step& last = stop.way.back();
        listStage();
        if (!take(Step(last.what(), [&](Tour& tour) { return timed([&] { return last.attempt(tour); }); })))
            return {};
        for (int frames = 0, settled = 0; settled < kSettlingFrames; ++frames) {
            if (frames > kMostFrames)
                return {};
            timed([this] { return app.step(), true; });
            settled += isOpen(stop.panel);
        }
        rest();
        return longest;
    }

    DrawList m_list;
};

template <class Result> std::optional<Result> measured(std::optional<Result> (Client::*measure)())
{
    return inFreshProcess([measure] {
        prepareMemory();
        return (Client().*measure)();
    });
}

void enterToCity(benchmark::State& state)
{
    for (auto _ : state) {
        const auto seconds = measured(&Client::secondsToCity);
        if (!seconds)
            return state.SkipWithError("no city");
        state.SetIterationTime(*seconds);
    }
}
BENCHMARK(enterToCity)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

void slowestScreen(benchmark::State& state)
{
    for (auto _ : state) {
        const auto slowest = measured(&Client::slowestOpening);
        if (!slowest)
            return state.SkipWithError("the tour got stuck");
        state.SetIterationTime(slowest->seconds);
        state.SetLabel(slowest->screen);
    }
}
BENCHMARK(slowestScreen)->UseManualTime()->Iterations(1)->Repetitions(3)->Unit(benchmark::kMillisecond);

// With the game's own window and the software renderer, so it needs a display.
std::optional<Memory> memoryInWindow()
{
    prepareMemory();
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    std::optional<Memory> memory;
    runInWindow({}, [&memory] {
        memory = Client().memoryOverRounds();
        Application::instance().quit();
    });
    return memory;
}

void twentyRounds(benchmark::State& state)
{
    for (auto _ : state) {
        const auto memory = inFreshProcess(memoryInWindow);
        if (!memory)
            return state.SkipWithError("the tour got stuck");
        state.counters["growth"] = (memory->last / memory->first - 1) * 100;
        state.counters["peak"] = memory->peak;
    }
}
BENCHMARK(twentyRounds)->Iterations(1)->Repetitions(1)->Unit(benchmark::kSecond);

}
