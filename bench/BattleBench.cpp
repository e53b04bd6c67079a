#include "game/data/ModelUser.h"
#include "game/manager/SkeletonManager.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/DrawList.h"
#include "platform/display/Renderer.h"
#include "tests/journeys/Battlefield.h"

#include <SDL.h>
#include <benchmark/benchmark.h>

// Battles of the whole client with the packed content.
namespace {

double now()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

struct Frames {
    double average = 0, longest = 0; // Seconds.
};

class Client final : Battlefield {
public:
    // Two lines of five against five with full energy, and a dragon whenever one is offered.
    Frames busiestBattle(const std::function<void()>& draw)
    {
        ModelFight::ALL_DRAGON = 3;
        begin(describe(stage(2, R"({"scene": 1, "extra_all": {"add": {"mpp": 1000}, "mul": {"hp0": 2}}})")));
        CommandFight::autoMode = CommandFight::kAutoFight;
        Frames frames;
        int count = 0;
        for (; fight().winner == 0; ++count) {
            if (Node* const dragon = count % Stage::kFrameRate == 0 ? dragonButton() : nullptr)
                screen().fightUi->dragonSkill(dragon->name);
            const double start = now();
            app.step();
            draw();
            const double seconds = now() - start;
            frames.average += seconds;
            frames.longest = std::max(frames.longest, seconds);
        }
        frames.average /= count;
        ModelFight::ALL_DRAGON = 0;
        return frames;
    }

    // Five against five who outlast the 150 s of three waves, at the usual speed.
    double longestBattle()
    {
        begin(describe(stage(3, R"({"extra_all": {"mul": {"hp0": 1000}}})")));
        CommandFight::autoMode = CommandFight::kAutoFight;
        const double start = now();
        while (fight().winner == 0)
            app.step();
        return now() - start;
    }

    Frames busiestBattle()
    {
        DrawList list;
        return busiestBattle([&list] {
            list.clear();
            listWindow(list, Stage::current(), nullptr);
        });
    }

private:
    void TestBody() override { }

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
        for (int entry = 0; entry < entries; ++entry)
            stage["line"].push(
                Value::list({ "M07", rows("W0", 11 + 5 * entry), rows("A0", 10 + 5 * (entry % 2)) }));
        return stage;
    }

    Node* dragonButton() const
    {
        for (const String& id : fight().dragonIdInitList)
            if (Node* const button = app.findName(id))
                return button;
        return nullptr;
    }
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
        model<ModelFight>().fightData = make<FightData>();
        model<ModelFight>().fightData->setPVEData(campaign.select);

        const double start = now();
        Game& root = static_cast<Game&>(*ViewManager::instance().root());
        root.command()->serverDispatch("start_fight_normal", readJson(R"({"data": {"seed": 5}})").value());
        app.runUntil([] { return CommandFight::instance && CommandFight::instance->actionNum > 0; });
        return now() - start;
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
BENCHMARK(averageFrameOfBusiestBattle)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

void longestFrameOfBusiestBattle(benchmark::State& state)
{
    Client client;
    for (auto _ : state)
        state.SetIterationTime(client.busiestBattle().longest);
}
BENCHMARK(longestFrameOfBusiestBattle)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// In a window of the display, or without one off the screen, drawn by the software renderer.
void drawnFrameOfBusiestBattle(benchmark::State& state)
{
    constexpr int kWidth = 640, kHeight = 960;
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    SDL_SetHint(SDL_HINT_VIDEODRIVER, std::getenv("DISPLAY") ? "x11" : "offscreen");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_Window* const window = SDL_CreateWindow("battle", 0, 0, kWidth, kHeight, SDL_WINDOW_OPENGL);
    const SDL_GLContext context = SDL_GL_CreateContext(window);
    if (!context)
        return state.SkipWithError(SDL_GetError());
    SDL_GL_SetSwapInterval(0);
    {
        Client client;
        Renderer renderer;
        const auto finish = reinterpret_cast<void (*)()>(SDL_GL_GetProcAddress("glFinish"));
        const auto draw = [&] {
            renderer.drawFrame(Stage::current(), nullptr, kWidth, kHeight);
            finish();
            SDL_GL_SwapWindow(window);
        };
        for (auto _ : state)
            state.SetIterationTime(client.busiestBattle(draw).average);
    }
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    SDL_Quit();
}
BENCHMARK(drawnFrameOfBusiestBattle)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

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
        SkeletonManager& cache = SkeletonManager::instance();
        for (const String& package : std::deque(cache.packages()))
            cache.clear(package);
        state.SetIterationTime(Newcomer().secondsToStart());
    }
}
BENCHMARK(startReplyToFirstTick)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}
