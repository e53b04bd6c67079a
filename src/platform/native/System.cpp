/*
 * Starts xdg-open on a web address as a child process and comes back at once, without waiting for
 * the browser.
 */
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
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1); // Else our lines stay open with it.
    pid_t process = 0;
    const int error = ::posix_spawnp(&process, program.c_str(), &files, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&files);
    if (error != 0) {
        logLine("native", "no browser could be started");
        return;
    }
    // The child stays a zombie until somebody waits for it, and waiting here would hold up the
    // caller, so a detached thread does it.
    std::thread([process] { ::waitpid(process, nullptr, 0); }).detach();
}
