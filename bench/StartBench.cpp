#include "ModuleKey.h"
#include "platform/app/Memory.h"
#include "platform/app/TestApp.h"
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

constexpr const char* kEnter = "进入灯城"; // On the login screen's button.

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

[[noreturn]] void play()
{
    prepareMemory();
    Module::trust(kModulePublicKey);
    TestApp app;
    const auto shell = make<MainShell>(MainShell::embeddedConfig());
    NativeLayer::instance().root().addChild(shell);
    shell->start();
    const bool isThere = app.runUntil([&] { return app.findText(kEnter) != nullptr; });
    ::_exit(isThere ? 0 : 1);
}

void startToLogin(benchmark::State& state)
{
    static const Server server;
    for (auto _ : state) {
        const pid_t player = ::fork();
        if (player == 0)
            play();
        int status = 0;
        ::waitpid(player, &status, 0);
        if (status != 0)
            state.SkipWithError("no login screen");
    }
}
BENCHMARK(startToLogin)->UseRealTime()->Unit(benchmark::kMillisecond);

}
