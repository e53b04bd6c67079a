#include "platform/native/System.h"

#include "platform/app/Log.h"
#include "platform/native/web/WebChannel.h"

#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

void openInBrowser(const String& address)
{
    if (!isWebAddress(address))
        return;
    String program = "xdg-open", page = address;
    char* const arguments[] = { program.data(), page.data(), nullptr };
    pid_t process = 0;
    if (::posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
        logLine("native", "no browser could be started");
        return;
    }
    std::thread([process] { ::waitpid(process, nullptr, 0); }).detach();
}
