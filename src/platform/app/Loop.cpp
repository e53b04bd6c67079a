/*
 * Brings functions from other threads to the thread that calls deliver(), through one queue under
 * one mutex. ask() opens a ticket, and the last message put in for it closes it; settle() waits
 * for the open ones, not for delivery. Work takes a second queue to threads started as they are
 * needed, and its result comes back as an ordinary message. The map of jobs has no lock, so work()
 * and deliver() must run on the same thread.
 */
#include "platform/app/Loop.h"

#include "platform/app/Clock.h"
#include "platform/app/Log.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace {

// What nobody asked for comes after all answers of the same step.
constexpr Loop::Ticket kUnasked = std::numeric_limits<Loop::Ticket>::max();

// Cancelling acts on both sides: m_isLive keeps deliver() from running the answer, and the shared
// flag lets a worker skip a task that it has not begun.
class Job final : public Cancelable {
public:
    void cancel() override
    {
        m_isLive = false;
        *isCancelled = true;
    }
    bool isLive() const override { return m_isLive; }
    void end() { m_isLive = false; }

    // The worker's view; it never touches the job itself.
    const std::shared_ptr<std::atomic<bool>> isCancelled = std::make_shared<std::atomic<bool>>(false);

private:
    bool m_isLive = true;
};

struct Task {
    Loop::Ticket ticket;
    std::shared_ptr<std::atomic<bool>> isCancelled;
    std::function<Loop::Answer()> work;
};

struct Message {
    Loop::Ticket ticket;
    bool isLast; // Uses up the ticket.
    Loop::Answer answer;
};

}

struct Loop::State {
    // Guards the queues, the tickets and the counters, but not jobs.
    std::mutex mutex;
    std::condition_variable somethingCame;
    std::deque<Message> messages;
    std::map<Ticket, bool> open; // With whether it is held back.
    Ticket lastTicket = 0;

    std::condition_variable taskCame;
    std::deque<Task> tasks;
    std::vector<std::thread> workers;
    size_t idleWorkers = 0;
    bool isEnding = false;

    std::map<Ticket, Ref<Job>> jobs; // The game thread's own.

    void put(Message message)
    {
        {
            // Closing the ticket and queueing its answer happen under one lock, so when settle()
            // finds nothing open, the answers are already there for deliver().
            const std::lock_guard lock(mutex);
            if (message.isLast)
                open.erase(message.ticket);
            messages.push_back(std::move(message));
        }
        somethingCame.notify_all();
    }

    void runWorker()
    {
        std::unique_lock lock(mutex);
        for (;;) {
            // Changes only under the lock. A worker that was notified but has not woken still
            // counts as idle, so work() compares this with the number of tasks, not with zero.
            ++idleWorkers;
            taskCame.wait(lock, [this] { return isEnding || !tasks.empty(); });
            --idleWorkers;
            // Tasks still queued at the end are never run.
            if (isEnding)
                return;
            Task task = std::move(tasks.front());
            tasks.pop_front();
            lock.unlock();
            Answer answer;
            // A cancelled or failed task still puts an empty answer. Without it the ticket would
            // stay open and settle() would wait in vain.
            if (!*task.isCancelled)
                guarded("worker", [&] { answer = task.work(); });
            // What the work captured dies here, before its answer can be delivered.
            task.work = nullptr;
            put({ task.ticket, true, std::move(answer) });
            lock.lock();
        }
    }

    bool waitsForAnswers() const
    {
        // The caller holds the mutex.
        return std::any_of(open.begin(), open.end(), [](const auto& ticket) { return !ticket.second; });
    }
};

Loop& Loop::instance()
{
    static Loop loop;
    return loop;
}

Loop::Loop()
    : m_state(new State)
{
}

Loop::~Loop()
{
    {
        // Set under the lock, or a worker between its check and its sleep could miss the
        // notification and join() would never return.
        const std::lock_guard lock(m_state->mutex);
        m_state->isEnding = true;
    }
    m_state->taskCame.notify_all();
    for (std::thread& worker : m_state->workers)
        worker.join();
    m_state->workers.clear();
    // The state stays: what ends after the loop may still cancel, and undelivered answers hold objects whose
    // surroundings have gone.
}

Loop::Ticket Loop::ask()
{
    const std::lock_guard lock(m_state->mutex);
    m_state->open.emplace(++m_state->lastTicket, false);
    return m_state->lastTicket;
}

void Loop::answer(Ticket ticket, Answer answer) { m_state->put({ ticket, true, std::move(answer) }); }

void Loop::notice(Ticket ticket, Answer notice) { m_state->put({ ticket, false, std::move(notice) }); }

void Loop::holdBack(Ticket ticket, bool isHeldBack)
{
    {
        // A ticket that is already used up is ignored. The notification makes settle() look again,
        // as holding back may have been all it waited for.
        const std::lock_guard lock(m_state->mutex);
        const auto found = m_state->open.find(ticket);
        if (found != m_state->open.end())
            found->second = isHeldBack;
    }
    m_state->somethingCame.notify_all();
}

void Loop::post(Answer answer)
{
    const Ticket ticket = ask();
    m_state->put({ ticket, true, std::move(answer) });
}

// This ticket is never among the open ones, so settle() does not wait for it.
void Loop::tell(Answer answer) { m_state->put({ kUnasked, false, std::move(answer) }); }

Ref<Cancelable> Loop::work(std::function<Answer()> work)
{
    const Ticket ticket = ask();
    const auto job = make<Job>();
    m_state->jobs.emplace(ticket, job);

    const std::lock_guard lock(m_state->mutex);
    m_state->tasks.push_back({ ticket, job->isCancelled, std::move(work) });
    // The hardware count may be 0 when unknown, which gives 2 workers; 16 gives 8. With one idle
    // worker and two queued tasks, 1 < 2 starts another.
    const size_t most = std::clamp(std::thread::hardware_concurrency(), 2u, 8u);
    if (m_state->idleWorkers < m_state->tasks.size() && m_state->workers.size() < most && !m_state->isEnding)
        m_state->workers.emplace_back([state = m_state] { state->runWorker(); });
    m_state->taskCame.notify_one();
    return job;
}

void Loop::deliver()
{
    // Handlers run without the lock and may ask, post or start work; their messages land in the
    // emptied queue and wait for the next call.
    std::deque<Message> messages;
    {
        const std::lock_guard lock(m_state->mutex);
        messages.swap(m_state->messages);
    }
    // Which worker was faster must not decide what a test sees.
    if (Clock::isTestTime())
        std::stable_sort(messages.begin(), messages.end(),
            [](const Message& first, const Message& second) { return first.ticket < second.ticket; });

    while (!messages.empty()) {
        Message message = std::move(messages.front());
        messages.pop_front();
        // A job leaves the map before its handler runs, and one cancelled after its work was done
        // is dropped here.
        if (const auto found = m_state->jobs.find(message.ticket); found != m_state->jobs.end()) {
            const Ref<Job> job = std::move(found->second);
            m_state->jobs.erase(found);
            if (!job->isLive())
                continue;
            job->end();
        }
        if (message.answer)
            guarded("loop", message.answer);
    }
}

void Loop::wait(double ms)
{
    // Infinity, as when no timer runs, becomes 1000 seconds, and a time already past becomes 0.
    std::unique_lock lock(m_state->mutex);
    m_state->somethingCame.wait_for(lock, std::chrono::duration<double, std::milli>(std::clamp(ms, 0.0, 1e6)),
        [this] { return !m_state->messages.empty(); });
}

bool Loop::settle(double maxMs)
{
    std::unique_lock lock(m_state->mutex);
    return m_state->somethingCame.wait_for(lock, std::chrono::duration<double, std::milli>(maxMs),
        [this] { return !m_state->waitsForAnswers(); });
}

size_t Loop::openTickets() const
{
    const std::lock_guard lock(m_state->mutex);
    return m_state->open.size();
}
