/*
 * Runs HTTP requests on one network thread with libcurl's multi interface and hands the replies
 * back through the Loop. httpSend() files a Call under a ticket in calls() and gives a matching
 * Transfer to Network, whose finish() posts the reply that endCall() passes to the handler. Reply,
 * silence and cancel() may compete for a request: the first to take the Call out of calls()
 * decides, and the others find nothing. calls() and silenceTimer() have no lock and belong to the
 * loop's side; the threads meet in the atomics of Flow and the queues under m_mutex.
 */
#include "platform/net/Http.h"

#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/native/web/WebChannel.h"
#include "platform/value/Encoding.h"

#include <atomic>
#include <curl/curl.h>
#include <mutex>
#include <thread>

namespace {

constexpr double kLongestSilenceMs = 30'000;
constexpr double kSilenceCheckMs = 1000;
constexpr size_t kFirstReserve = 16u << 20; // A server may announce more than it ever sends.

// What both threads see of a request.
struct Flow {
    std::atomic<uint64_t> loaded = 0;
    std::atomic<uint64_t> total = 0;
    std::atomic<bool> isTold = false; // A notice of progress is on its way.
};

// The network thread's side of a request.
struct Transfer {
    Loop::Ticket ticket;
    String address;
    String contentType;
    Bytes body;
    size_t limit;
    bool tellsProgress;
    bool isTest; // The server learns the ticket, so that it can hold the answer back.
    std::shared_ptr<Flow> flow;

    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    bool wasSecure = false;
    long sentAfterRedirects = -1; // Number of redirects before the last sending.
    HttpReply reply;
};

// The loop's side of a request, found by its ticket. It shares only the Flow with the Transfer, so
// either side may go first.
class Call final : public Cancelable {
public:
    void cancel() override;
    bool isLive() const override { return isRunning; }

    Loop::Ticket ticket = 0;
    HttpHandler done;
    std::function<void(double, double)> progress;
    std::shared_ptr<Flow> flow = std::make_shared<Flow>();
    uint64_t loadedAtCheck = 0;
    double lastDataMs = 0;
    bool isRunning = true;
};

// Runs all transfers; keeps connections open from one request to the next.
class Network {
public:
    // Never destroyed: requests may be cancelled while the program ends. Only its thread ends.
    static Network& instance()
    {
        static Network& network = *new Network;
        // Made on the first use, this guard calls stop() when static objects are destroyed at
        // exit. The Network itself stays in memory, so a late add() or abort() can still read
        // m_isEnding and return.
        static const std::unique_ptr<Network, void (*)(Network*)> ending(
            &network, [](Network* n) { n->stop(); });
        return network;
    }
    void add(std::unique_ptr<Transfer> transfer)
    {
        if (m_isEnding)
            return;
        {
            const std::lock_guard lock(m_mutex);
            m_added.push_back(std::move(transfer));
        }
        // The thread may be asleep in curl_multi_poll() for up to 10 seconds; this makes it take
        // the order now.
        curl_multi_wakeup(m_multi);
    }
    void abort(Loop::Ticket ticket)
    {
        if (m_isEnding)
            return;
        {
            const std::lock_guard lock(m_mutex);
            m_aborted.push_back(ticket);
        }
        curl_multi_wakeup(m_multi);
    }

private:
    Network();
    void stop();
    void run();
    void takeOrders();
    void begin(std::unique_ptr<Transfer> transfer);
    std::unique_ptr<Transfer> end(Loop::Ticket ticket);
    void finish(CURL* handle, CURLcode result);

    CURLM* m_multi;
    std::mutex m_mutex;
    std::vector<std::unique_ptr<Transfer>> m_added;
    std::vector<Loop::Ticket> m_aborted;
    std::atomic<bool> m_isEnding = false;

    // The network thread's own.
    std::map<Loop::Ticket, std::unique_ptr<Transfer>> m_running;
    std::vector<CURL*> m_idleHandles;
    std::thread m_thread;
};

// Never destroyed: requests may be cancelled while the program ends.
std::map<Loop::Ticket, Ref<Call>>& calls()
{
    static auto& map = *new std::map<Loop::Ticket, Ref<Call>>;
    return map;
}

Ref<Timer>& silenceTimer()
{
    static auto& timer = *new Ref<Timer>;
    return timer;
}

Ref<Call> takeCall(Loop::Ticket ticket)
{
    const auto place = calls().find(ticket);
    if (place == calls().end())
        return nullptr;
    const Ref<Call> call = std::move(place->second);
    calls().erase(place);
    // The timer runs only while calls are pending; httpSend() starts it again. It leaves
    // silenceTimer() before it is cancelled, so the slot is already empty then.
    if (calls().empty() && silenceTimer())
        std::exchange(silenceTimer(), nullptr)->cancel();
    return call;
}

void endCall(Loop::Ticket ticket, HttpReply& reply)
{
    const Ref<Call> call = takeCall(ticket);
    if (!call)
        return;
    // Set before the handler runs, so that a cancel() from inside it returns at once.
    call->isRunning = false;
    call->progress = nullptr;
    if (const auto done = std::exchange(call->done, nullptr))
        done(reply);
}

void tellProgress(Loop::Ticket ticket)
{
    const auto place = calls().find(ticket);
    if (place == calls().end())
        return;
    const Ref<Call> call = place->second;
    // Cleared before the numbers are read: data that arrives from here on posts a new notice, so
    // the last progress is not lost.
    call->flow->isTold = false;
    // A copy, because the handler may cancel the call, which empties call->progress while it runs.
    if (const auto progress = call->progress)
        progress(static_cast<double>(call->flow->loaded), static_cast<double>(call->flow->total));
}

// By the application's clock, so that tests need not wait.
void endSilentCalls()
{
    const double now = Clock::sinceStart();
    std::vector<Loop::Ticket> silent;
    for (const auto& [ticket, call] : calls()) {
        const uint64_t loaded = call->flow->loaded;
        // The time noted is that of the check, not of the arrival. With checks at whole seconds,
        // data that came at 4100 ms is noted at 5000 ms, and the call is given up at 35000 ms if
        // nothing follows.
        if (std::exchange(call->loadedAtCheck, loaded) != loaded)
            call->lastDataMs = now;
        else if (now - call->lastDataMs >= kLongestSilenceMs)
            silent.push_back(ticket);
    }
    // Ended after the walk, since endCall() erases from the map that the loop above goes through.
    for (const Loop::Ticket ticket : silent) {
        Network::instance().abort(ticket);
        Loop::instance().answer(ticket, [ticket] {
            HttpReply reply { .error = "no data for 30 seconds" };
            endCall(ticket, reply);
        });
    }
}

void Call::cancel()
{
    if (!std::exchange(isRunning, false))
        return;
    // The map may hold the last reference, which takeCall() lets go; without this one the object
    // could vanish in the middle of the method.
    const Ref<Call> self(this);
    done = nullptr;
    progress = nullptr;
    takeCall(ticket);
    Network::instance().abort(ticket);
    Loop::instance().answer(ticket, nullptr);
}

// Callbacks of the transfer library

size_t receive(char* data, size_t, size_t size, void* context)
{
    auto& transfer = *static_cast<Transfer*>(context);
    Flow& flow = *transfer.flow;
    long status = 0;
    curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &status);
    // The length is asked for with the first data. curl gives -1 when it is unknown, which becomes
    // 0. An announced 40 MB reserves just 16 MB; the body grows beyond that as data really comes.
    if (flow.loaded == 0) {
        curl_off_t total = 0;
        curl_easy_getinfo(transfer.handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
        flow.total = static_cast<uint64_t>(std::max<curl_off_t>(total, 0));
        transfer.reply.body.reserve(std::min<size_t>(flow.total, kFirstReserve));
    }
    flow.loaded += size;
    if (flow.loaded > transfer.limit) {
        transfer.reply.error = "longer than allowed";
        // Taking fewer bytes than offered makes curl break off the transfer. finish() then keeps
        // the error set here instead of curl's general one.
        return 0;
    }
    // The page that comes with an error status is not kept, but it still counts for the limit and
    // as a sign of life.
    if (status < 400)
        transfer.reply.body.insert(transfer.reply.body.end(), data, data + size);
    // Only the first data since the last tellProgress() posts a notice, so a fast download cannot
    // flood the loop.
    if (transfer.tellsProgress && !flow.isTold.exchange(true))
        Loop::instance().notice(transfer.ticket, [ticket = transfer.ticket] { tellProgress(ticket); });
    return size;
}

// curl calls this when a connection is ready and before the request goes out, for each redirect
// too. Changing from http to https is allowed, and from then on the way back is refused.
int checkRequest(void* context, char*, char*, int, int)
{
    auto& transfer = *static_cast<Transfer*>(context);
    const char* address = nullptr;
    curl_easy_getinfo(transfer.handle, CURLINFO_EFFECTIVE_URL, &address);
    const bool isSecure = address && curl_strnequal(address, "https:", 6);
    if (transfer.wasSecure && !isSecure) {
        transfer.reply.error = "redirected to an open connection";
        return CURL_PREREQFUNC_ABORT;
    }
    transfer.wasSecure = isSecure;
    // A post whose line broke may have had its effect, so the library must not send it again by itself.
    long redirects = 0;
    curl_easy_getinfo(transfer.handle, CURLINFO_REDIRECT_COUNT, &redirects);
    // The first sending compares -1 with 0 and passes, and a redirect compares 0 with 1 and
    // passes. A repeat on a new connection compares 0 with 0 and is stopped. Requests without a
    // content type are not posts and may be repeated.
    if (!transfer.contentType.empty() && std::exchange(transfer.sentAfterRedirects, redirects) == redirects) {
        transfer.reply.error = "the line broke";
        return CURL_PREREQFUNC_ABORT;
    }
    return CURL_PREREQFUNC_OK;
}

bool isLoopback(std::string_view address)
{
    const size_t host = address.find("//") + 2;
    return address.substr(host).starts_with("127.0.0.1") || address.substr(host).starts_with("localhost");
}

// Network thread

Network::Network()
{
    curl_global_init(CURL_GLOBAL_DEFAULT);
    m_multi = curl_multi_init();
    // Started last, because run() uses m_multi at once.
    m_thread = std::thread([this] { run(); });
}

// Once the thread is joined, this one may touch m_running and the handles without a lock. end()
// moves each running handle to the idle ones, so all are out of m_multi before they are cleaned
// up. The handlers of requests stopped here are not called.
void Network::stop()
{
    m_isEnding = true;
    curl_multi_wakeup(m_multi);
    m_thread.join();
    while (!m_running.empty())
        end(m_running.begin()->first);
    for (CURL* handle : m_idleHandles)
        curl_easy_cleanup(handle);
    curl_multi_cleanup(m_multi);
}

void Network::begin(std::unique_ptr<Transfer> added)
{
    Transfer& transfer = *added;
    if (m_idleHandles.empty())
        m_idleHandles.push_back(curl_easy_init());
    transfer.handle = m_idleHandles.back();
    m_idleHandles.pop_back();
    CURL* const handle = transfer.handle;
    // finish() gets back to the Transfer by this pointer. It stays valid when the unique_ptr moves
    // into m_running, since the Transfer itself does not move.
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &transfer);
    curl_easy_setopt(handle, CURLOPT_URL, transfer.address.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 10L);
    curl_easy_setopt(handle, CURLOPT_PREREQFUNCTION, checkRequest);
    curl_easy_setopt(handle, CURLOPT_PREREQDATA, &transfer);
    // Keeps curl from using signals for its timeouts, which does not go together with several
    // threads.
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_USERAGENT, "Lanternward");
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, receive);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
    if (isLoopback(transfer.address))
        curl_easy_setopt(handle, CURLOPT_PROXY, "");
    if (!transfer.contentType.empty()) {
        transfer.headers
            = curl_slist_append(transfer.headers, ("Content-Type: " + transfer.contentType).c_str());
        transfer.headers = curl_slist_append(transfer.headers, "Expect:"); // Saves a round trip.
        curl_easy_setopt(handle, CURLOPT_POST, 1L);
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer.body.size()));
        // curl does not copy the body, so it must stay unchanged in the Transfer until end(). The
        // size is given because the bytes may contain zeros.
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, transfer.body.data());
    }
    if (transfer.isTest)
        transfer.headers
            = curl_slist_append(transfer.headers, ("X-Ticket: " + std::to_string(transfer.ticket)).c_str());
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.headers);
    m_running.emplace(transfer.ticket, std::move(added));
    curl_multi_add_handle(m_multi, handle);
}

// Gives the connection free before anybody hears of the end, so that the next request finds it.
std::unique_ptr<Transfer> Network::end(Loop::Ticket ticket)
{
    const auto place = m_running.find(ticket);
    // An abort may come after the transfer has finished; then there is nothing left to do.
    if (place == m_running.end())
        return nullptr;
    std::unique_ptr<Transfer> transfer = std::move(place->second);
    m_running.erase(place);
    curl_multi_remove_handle(m_multi, transfer->handle);
    // The reset drops all options, and with them the pointers into this Transfer, before the
    // header list is freed. Open connections survive it.
    curl_easy_reset(transfer->handle);
    curl_slist_free_all(transfer->headers);
    m_idleHandles.push_back(transfer->handle);
    return transfer;
}

void Network::finish(CURL* handle, CURLcode result)
{
    Transfer* known = nullptr;
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_PRIVATE, &known);
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    // end() resets the handle, so the pointer and the status had to be read before this.
    const std::unique_ptr<Transfer> transfer = end(known->ticket);

    // Shared because std::function must be able to copy the closure that carries the reply; this
    // way the body is not copied along.
    const auto reply = std::make_shared<HttpReply>(std::move(transfer->reply));
    reply->status = static_cast<int>(status);
    if (result != CURLE_OK && reply->error.empty())
        reply->error = curl_easy_strerror(result);
    if (result == CURLE_OK && status >= 400)
        reply->error = "status " + std::to_string(status);
    reply->isOk = reply->error.empty();
    // A part that came before the failure is dropped, so a handler does not mistake it for the
    // whole.
    if (!reply->isOk)
        reply->body = {};
    Loop::instance().answer(
        transfer->ticket, [ticket = transfer->ticket, reply] { endCall(ticket, *reply); });
}

void Network::takeOrders()
{
    std::vector<std::unique_ptr<Transfer>> added;
    std::vector<Loop::Ticket> aborted;
    {
        // The queues are only swapped under the lock, so that a caller of add() or abort() need
        // not wait for curl.
        const std::lock_guard lock(m_mutex);
        added.swap(m_added);
        aborted.swap(m_aborted);
    }
    // New requests come before aborts. One that was sent and cancelled in the same round is begun
    // and ended; the other way round the abort would find nothing and the transfer would run on.
    for (auto& transfer : added)
        begin(std::move(transfer));
    for (const Loop::Ticket ticket : aborted)
        end(ticket);
}

void Network::run()
{
    while (!m_isEnding) {
        takeOrders();
        int running = 0;
        curl_multi_perform(m_multi, &running);
        int left = 0;
        // finish() removes the handle, which makes the message invalid, so it gets copies of both
        // fields and the message is not used afterwards.
        while (const CURLMsg* message = curl_multi_info_read(m_multi, &left))
            if (message->msg == CURLMSG_DONE)
                finish(message->easy_handle, message->data.result);
        // Sleeps until a socket has something, curl's own timeouts are due or an order comes. curl
        // remembers a wakeup given before the sleep, so an order that arrives after takeOrders()
        // is not left waiting.
        curl_multi_poll(m_multi, nullptr, 0, 10'000, nullptr);
    }
}

}

std::string_view HttpReply::text() const
{
    const std::string_view all = textOf(body);
    return all.substr(all.starts_with("\xEF\xBB\xBF") ? 3 : 0);
}

Ref<Cancelable> httpSend(HttpRequest request, HttpHandler done)
{
    const Loop::Ticket ticket = Loop::instance().ask();
    const auto call = make<Call>();
    call->ticket = ticket;
    call->done = std::move(done);
    call->progress = std::move(request.progress);
    call->lastDataMs = Clock::sinceStart();
    // Filed before anything can answer, as endCall() ignores a ticket that it does not find.
    calls().emplace(ticket, call);
    // A bad address fails through the loop like any other request, so the caller needs no second
    // way to handle errors.
    if (!isWebAddress(request.address)) {
        Loop::instance().answer(ticket, [ticket] {
            HttpReply reply { .error = "no http address" };
            endCall(ticket, reply);
        });
        return call;
    }
    if (!silenceTimer())
        silenceTimer() = Timer::repeating(kSilenceCheckMs, endSilentCalls);

    auto transfer = std::make_unique<Transfer>();
    transfer->ticket = ticket;
    transfer->address = std::move(request.address);
    transfer->contentType = std::move(request.contentType);
    transfer->body = std::move(request.body);
    transfer->limit = request.limit;
    // request.progress has been moved into the call above, so the call is asked.
    transfer->tellsProgress = static_cast<bool>(call->progress);
    transfer->isTest = Clock::isTestTime();
    transfer->flow = call->flow;
    Network::instance().add(std::move(transfer));
    return call;
}

Ref<Cancelable> httpGet(const String& address, HttpHandler done)
{
    return httpSend({ .address = address }, std::move(done));
}

Ref<Cancelable> httpPostForm(const String& address, const Value& fields, HttpHandler done)
{
    const String form = encodeForm(fields);
    return httpSend({ .address = address,
                        .contentType = "application/x-www-form-urlencoded",
                        .body = Bytes(form.begin(), form.end()) },
        std::move(done));
}
