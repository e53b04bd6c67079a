#include "standin/Standin.h"

#include <csignal>
#include <iostream>
#include <optional>
#include <random>
#include <system_error>

namespace {

constexpr int kUsualPort = 9700; // Clients keep accounts by server address, so it should stay the same.
constexpr const char* kUsage
    = "standin [--port NUMBER] [--keep FILE] [--grown] [--update FOLDER] [--log]\n"
      "  --keep FILE      keeps accounts and roles there\n"
      "  --grown          new players are past the tutorial, with every feature open\n"
      "  --update FOLDER  offers the files below it to each client, as changed assets\n"
      "  --log            prints the path of each request\n";

// A port that was asked for is used or the start fails. Only the usual port has a fallback, so the
// address can differ from run to run if that port is taken.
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
    std::filesystem::path update, file;
    bool isGrown = false, tellsRequests = false;
    for (int index = 1; index < count; ++index) {
        const std::string_view option = arguments[index];
        const bool isSwitch = option == "--grown" || option == "--log";
        // Anything but a switch takes the next argument as its value. As the last argument it gets
        // a null pointer, fails the tests below and brings up the usage text.
        const char* value = !isSwitch && index + 1 < count ? arguments[++index] : nullptr;
        if (option == "--grown") {
            isGrown = true;
        } else if (option == "--log") {
            tellsRequests = true;
        } else if (option == "--port" && value) {
            port = std::atoi(value);
        } else if (option == "--keep" && value) {
            file = value;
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
    // Must come before start(), or a signal could end the process through that thread instead of
    // waiting for sigwait().
    sigprocmask(SIG_BLOCK, &endings, nullptr); // The server's thread inherits it.
    try {
        const auto server = start(port);
        server->withPlayer([&](Player& player) {
            player.seedChance(std::random_device()());
            player.beginsGrown = isGrown;
            if (!file.empty())
                player.ledger.keepIn(file);
        });
        if (!update.empty())
            server->publish(update);
        std::cout << "ready " << server->address() << std::endl;
        if (tellsRequests)
            server->http().tellRequests(
                [](const ServerRequest& request) { std::cout << request.path << std::endl; });
        int ending = 0;
        // Blocks the main thread while the server works. Leaving the block afterwards destroys the
        // server.
        sigwait(&endings, &ending);
    } catch (const std::exception& exception) {
        std::cerr << "The stand-in could not start: " << exception.what() << '\n';
        return 1;
    }
}
