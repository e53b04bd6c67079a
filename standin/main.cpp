#include "standin/Standin.h"

#include <csignal>
#include <iostream>
#include <optional>
#include <system_error>

namespace {

constexpr int kUsualPort = 9700; // Clients keep accounts by server address, so it should stay the same.
constexpr const char* kUsage
    = "standin [--port NUMBER] [--update FOLDER]\n"
      "  --update FOLDER  offers the files below it to each client, as changed assets\n";

std::unique_ptr<Standin> start(std::optional<int> port)
{
    if (port)
        return std::make_unique<Standin>(*port);
    try {
        return std::make_unique<Standin>(kUsualPort);
    } catch (const std::system_error&) {
        return std::make_unique<Standin>();
    }
}

}

int main(int count, char** arguments)
{
    std::optional<int> port;
    std::filesystem::path update;
    for (int index = 1; index < count; index += 2) {
        const std::string_view option = arguments[index];
        const char* value = index + 1 < count ? arguments[index + 1] : nullptr;
        if (option == "--port" && value) {
            port = std::atoi(value);
        } else if (option == "--update" && value && std::filesystem::is_directory(value)) {
            update = value;
        } else {
            std::cerr << kUsage;
            return 2;
        }
    }
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    sigprocmask(SIG_BLOCK, &endings, nullptr); // The server's thread inherits it.
    try {
        const auto server = start(port);
        if (!update.empty())
            server->publish(update);
        std::cout << "ready " << server->address() << std::endl;
        int ending = 0;
        sigwait(&endings, &ending);
    } catch (const std::exception& exception) {
        std::cerr << "The stand-in could not start: " << exception.what() << '\n';
        return 1;
    }
}
