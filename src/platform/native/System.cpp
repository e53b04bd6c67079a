#include "platform/native/System.h"

#include "platform/app/Log.h"

#include <csignal>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

bool isWebAddress(std::string_view address)
{
    const auto startsWith = [address](std::string_view start) {
        return address.size() > start.size()
            && std::equal(start.begin(), start.end(), address.begin(), [](char wanted, char given) {
                   return wanted == (given >= 'A' && given <= 'Z' ? given + 32 : given);
               });
    };
    return (startsWith("http://") || startsWith("https://"))
        && std::none_of(address.begin(), address.end(),
            [](char character) { return static_cast<unsigned char>(character) <= ' ' || character == 0x7F; });
}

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
