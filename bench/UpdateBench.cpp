/*
 * Measures how long 500 small files take from a server in this process to the disk, once through
 * the game's own update and once through plain curl. Both benchmarks begin with an Update, which
 * writes the files, has the server publish them and sets the reply that lists them. The first then
 * drives the shell and its loader, the second asks for the same paths one after another. All of
 * this setting up lies before the measured loops.
 */
#include "platform/app/Loop.h"
#include "platform/app/TestApp.h"
#include "platform/file/Files.h"
#include "platform/file/WholeFile.h"
#include "platform/value/Digest.h"
#include "shell/MainShell.h"
#include "standin/Standin.h"

#include <benchmark/benchmark.h>
#include <curl/curl.h>
#include <fstream>

// A hot update as the player sees it, from the first button to the notice that it is complete, against curl
// that puts the same files on disk.
namespace {

constexpr int kFiles = 500;
constexpr size_t kFileSize = 20'000;

String pathOf(int file) { return "assets/new/" + std::to_string(file) + ".png"; }

// The app is declared before the server, so it is there first and goes last; the constructor's
// body runs when both stand.
class Update {
public:
    Update()
    {
        const auto folder = Files::folder(FileRoot::Storage) / "update";
        const Bytes content(kFileSize, 'x');
        const Value list = Value::record();
        for (int file = 0; file < kFiles; ++file) {
            if (!writeWholeFile(folder / pathOf(file), content))
                std::abort();
            // The list must name a file by the same path under which it was written, hence pathOf
            // in both places.
            list.set(pathOf(file), Value::list({ "1.4.2", 20, sha256(content) }));
        }
        server.publish(folder);
        server.changeUpdateReply(Value::record({ { "v", "1.4.2" }, { "cfg", list } }));
    }

    TestApp app { { .application = "/" } };
    Standin server;
};

void updateFiles(benchmark::State& state)
{
    Update update;
    const Value config = MainShell::embeddedConfig();
    // The address has to be in the config before the shell is made from it.
    config["static"].set("server_address", update.server.address());
    config["static"].set("assets_root_name", "none/");
    const auto shell = make<MainShell>(config);
    NativeSprite& stage = NativeLayer::instance().root();
    stage.addChild(shell);
    shell->start();
    update.app.run(0.5);
    for (auto _ : state) {
        LoaderNetAssets& loader = LoaderNetAssets::getInstance();
        shell->startUpdate();
        // The loop is turned by hand here, not through app.run, until the index has reached all
        // 500 files.
        while (loader.mArrIndex < kFiles) {
            Loop::instance().wait(1000);
            Loop::instance().deliver();
        }
        if (!Files::exists("app-storage:/" + pathOf(kFiles - 1)))
            state.SkipWithError("not saved");
        // Takes the notice off the stage before the next pass. There must be one by now, since
        // back() needs an entry.
        TipUpdatePanel::onStage(stage).back()->closeSelf();
    }
}
BENCHMARK(updateFiles)->UseRealTime()->Unit(benchmark::kMillisecond);

// Curl's write callback. The unnamed size of an element is always 1, so the count is the number of
// bytes; any other answer than that count makes curl break off.
size_t append(char* data, size_t, size_t size, void* file)
{
    static_cast<std::ofstream*>(file)->write(data, static_cast<std::streamsize>(size));
    return size;
}

void downloadFilesDirectly(benchmark::State& state)
{
    Update update;
    const auto folder = Files::folder(FileRoot::Storage) / "assets" / "new";
    // An ofstream makes no folders, so this one must exist before the first file.
    std::filesystem::create_directories(folder);
    CURL* const handle = curl_easy_init();
    curl_easy_setopt(handle, CURLOPT_PROXY, "");
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, append);
    for (auto _ : state) {
        for (int number = 0; number < kFiles; ++number) {
            // Closed at the end of each turn, so writing out the rest counts in the time.
            std::ofstream file(folder / (std::to_string(number) + ".png"), std::ios::binary);
            const String address = update.server.address("/content/" + pathOf(number));
            curl_easy_setopt(handle, CURLOPT_URL, address.c_str());
            curl_easy_setopt(handle, CURLOPT_WRITEDATA, &file);
            if (curl_easy_perform(handle) != CURLE_OK)
                state.SkipWithError("failed");
        }
    }
    curl_easy_cleanup(handle);
}
BENCHMARK(downloadFilesDirectly)->UseRealTime()->Unit(benchmark::kMillisecond);

}
