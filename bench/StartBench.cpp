#include "ModuleKey.h"
#include "bench/Measure.h"
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/app/Memory.h"
#include "platform/app/TestApp.h"
#include "platform/display/Stage.h"
#include "platform/file/Files.h"
#include "shell/MainShell.h"

#include <benchmark/benchmark.h>
#include <csignal>
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

// From the program's first line to the login screen, with the module and the assets of this build and the
// stand-in server; drawing is left out. Each start has a process of its own, and finds only the disk warm.
namespace {

constexpr const char* kEnter = "进入"; // On the login screen's button.

// Ends with the benchmark. If one runs already, that answers.
class Server {
public:
    Server()
    {
        int ready[2];
        if (::pipe(ready) != 0)
            return;
        m_process = ::fork();
        if (m_process == 0) {
            ::dup2(ready[1], STDOUT_FILENO);
            const auto program = Files::folder(FileRoot::Application) / "standin";
            ::execl(program.c_str(), program.c_str(), nullptr);
            ::_exit(1);
        }
        ::close(ready[1]);
        char byte;
        (void)!::read(ready[0], &byte, 1); // Until it says that it listens, or ends.
        ::close(ready[0]);
    }
    ~Server()
    {
        ::kill(m_process, SIGTERM);
        ::waitpid(m_process, nullptr, 0);
    }

private:
    pid_t m_process = -1;
};

// Up to the login screen; answers the seconds of the longest frame.
std::optional<double> play()
{
    prepareMemory();
    Module::trust(kModulePublicKey);
    static TestApp app; // It is never ended: that is no part of the start.
    static const auto shell = make<MainShell>(MainShell::embeddedConfig());
    NativeLayer::instance().root().addChild(shell);
    shell->start();
    double longestFrame = 0;
    for (int frame = 0; frame < 1000 && !app.findText(kEnter); ++frame) {
        Loop::instance().settle(10'000);
        Clock::advance(1000.0 / Stage::kFrameRate);
        const double begin = realSeconds();
        Application::instance().pass(1.0 / Stage::kFrameRate, true);
        longestFrame = std::max(longestFrame, realSeconds() - begin);
    }
    return app.findText(kEnter) ? std::optional(longestFrame) : std::nullopt;
}

double start(benchmark::State& state)
{
    static const Server server;
    const std::optional<double> longestFrame = inFreshProcess(play);
    if (!longestFrame)
        state.SkipWithError("no login screen");
    return longestFrame.value_or(0);
}

void startToLogin(benchmark::State& state)
{
    for (auto _ : state)
        start(state);
}
BENCHMARK(startToLogin)->UseRealTime()->Unit(benchmark::kMillisecond);

void longestFrameOfStart(benchmark::State& state)
{
    for (auto _ : state)
        state.SetIterationTime(start(state));
}
BENCHMARK(longestFrameOfStart)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

}
