/*
 * Compares 500 downloads in a row through httpGet() and the loop with the same downloads by
 * libcurl alone. Both ask a server of the same kind in this process, so the difference is what the
 * client's own layer adds.
 */
#include "platform/app/Loop.h"
#include "platform/net/Http.h"
#include "platform/net/server/HttpServer.h"

#include <benchmark/benchmark.h>
#include <curl/curl.h>

// Small files one after another, as an update loads them: each answer starts the next request.
namespace {

constexpr int kFiles = 500;

struct FileServer : HttpServer {
    FileServer()
    {
        serve("/", [](const ServerRequest&) { return ServerReply { .body = Bytes(20'000, 'x') }; });
    }
};

void getChain(benchmark::State& state)
{
    const FileServer server;
    const String address = server.address("/file");
    for (auto _ : state) {
        int left = kFiles;
        // Refers to itself, so that a reply can start the next request. The references hold
        // because the iteration does not end before the last reply has brought left to 0.
        const std::function<void()> next = [&] {
            httpGet(address, [&](HttpReply& reply) {
                // A failed file still counts down and the chain goes on; otherwise the loop below
                // would never end.
                if (!reply.isOk)
                    state.SkipWithError(reply.error.c_str());
                if (--left > 0)
                    next();
            });
        };
        next();
        while (left > 0) {
            Loop::instance().wait(1000);
            Loop::instance().deliver();
        }
    }
}
// Real time, because much of the work is waiting and the server's share, which this thread's
// processor time would miss.
BENCHMARK(getChain)->UseRealTime()->Unit(benchmark::kMillisecond);

// libcurl takes any other return value than the number of bytes offered as a failed write. Its
// third argument is the length, as the second is always 1.
size_t append(char* data, size_t, size_t size, void* body)
{
    static_cast<Bytes*>(body)->insert(static_cast<Bytes*>(body)->end(), data, data + size);
    return size;
}

void getChainDirectly(benchmark::State& state)
{
    const FileServer server;
    const String address = server.address("/file");
    // One handle for all files lets libcurl keep the connection open between them.
    CURL* const handle = curl_easy_init();
    curl_easy_setopt(handle, CURLOPT_URL, address.c_str());
    curl_easy_setopt(handle, CURLOPT_PROXY, "");
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, append);
    for (auto _ : state) {
        for (int file = 0; file < kFiles; ++file) {
            Bytes body;
            // Set anew for each file, since body is a new object each time.
            curl_easy_setopt(handle, CURLOPT_WRITEDATA, &body);
            if (curl_easy_perform(handle) != CURLE_OK)
                state.SkipWithError("failed");
        }
    }
    curl_easy_cleanup(handle);
}
BENCHMARK(getChainDirectly)->UseRealTime()->Unit(benchmark::kMillisecond);

}
