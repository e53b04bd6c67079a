#pragma once

#include "platform/app/Log.h"
#include "platform/value/Scope.h"

#include <exception>
#include <functional>

// An exception that leaves a handler ends that handler only.
template <class Function> void guarded(std::string_view area, Function&& function)
{
    try {
        function();
    } catch (const std::exception& exception) {
        logLine(area, std::string("a handler failed: ") + exception.what());
    } catch (...) {
        logLine(area, "a handler failed");
    }
}

// Delivers answers to the game thread, one at a time and never inside the call that asked.
// Everything that waits for network, files, workers or timers goes through here.
class Loop {
public:
    static Loop& instance();

    using Answer = std::function<void()>;

    // A question under way. In tests answers come in the order of asking, and a step waits for all that are
    // open.
    using Ticket = uint64_t;
    Ticket ask();
    // From any thread. The ticket is used up; the function runs and dies on the game thread.
    void answer(Ticket ticket, Answer answer);
    // From any thread: something said on the way, such as progress. The ticket stays open.
    void notice(Ticket ticket, Answer notice);
    // The other side keeps this answer back on purpose; a test's step does not wait for it.
    void holdBack(Ticket ticket, bool isHeldBack);

    // From the game thread: runs the function as the next answer.
    void post(Answer answer);
    // From any thread: something that nobody asked for, such as data on an open socket.
    void tell(Answer answer);

    // Does the work on a worker thread, then delivers what it returned. The work touches no Value and no
    // Object.
    Ref<Cancelable> work(std::function<Answer()> work);

    // Delivers what has come so far; what that starts is delivered by the next call.
    void deliver();
    // Waits until something can be delivered, at most so long.
    void wait(double ms);
    // Waits in real time until every open ticket has answered or is held back; false after maxMs.
    bool settle(double maxMs);

    size_t openTickets() const;

private:
    Loop();
    ~Loop();
    struct State;
    State* m_state;
};

// Calls back after a time, apart from the schedulers: it runs while the tree is stopped and the battle is
// paused. Firing k is due k periods after the start; late firings are made up one a pass, at most 5.
class Timer final : public Cancelable {
public:
    static Ref<Timer> once(double ms, Callback<void()> callback);
    static Ref<Timer> repeating(double ms, Callback<void()> callback);

    void cancel() override;
    bool isLive() const override { return m_isLive; }

    static void fireDue(); // Called by each pass.
    static double msToNext(); // Infinity when none runs.
    static size_t liveCount();
    static void cancelAll(); // Between tests.

private:
    double nextMs() const { return m_startMs + (m_fired + 1) * m_periodMs; }

    double m_startMs = 0;
    double m_periodMs = 0;
    double m_fired = 0; // Those that were too late to be made up count too.
    bool m_repeats = false;
    bool m_isLive = false;
    Callback<void()> m_callback;
};
