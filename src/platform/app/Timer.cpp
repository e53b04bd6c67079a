/*
 * Keeps the live timers in one list and fires those that are due. Each call of fireDue() fires a
 * timer at most once, earliest first, and msToNext() tells how long the caller may wait until the
 * next call.
 */
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"

namespace {

constexpr double kSlackMs = 0.001; // Missed by less counts as reached.
constexpr double kMostMadeUp = 5; // Late firings after a long pause.

// Never destroyed: timers may be cancelled while the program ends.
std::vector<Ref<Timer>>& timers()
{
    static auto& list = *new std::vector<Ref<Timer>>;
    return list;
}

}

Ref<Timer> Timer::once(double ms, Callback<void()> callback)
{
    const auto timer = make<Timer>();
    timer->m_startMs = Clock::sinceStart();
    timer->m_periodMs = std::isfinite(ms) ? std::max(ms, 0.0) : 0;
    timer->m_callback = std::move(callback);
    timer->m_isLive = true;
    timers().push_back(timer);
    return timer;
}

Ref<Timer> Timer::repeating(double ms, Callback<void()> callback)
{
    // At least 1 ms, because fireDue() divides by the period.
    const auto timer = once(std::isfinite(ms) ? std::max(ms, 1.0) : 1, std::move(callback));
    timer->m_repeats = true;
    return timer;
}

void Timer::cancel()
{
    if (!std::exchange(m_isLive, false))
        return;
    m_callback = nullptr;
    std::erase_if(timers(), [this](const Ref<Timer>& timer) { return timer == this; });
}

void Timer::fireDue()
{
    const double now = Clock::sinceStart() + kSlackMs;
    // A list of its own, since callbacks may start or cancel timers while it is walked.
    std::vector<Ref<Timer>> due;
    std::copy_if(timers().begin(), timers().end(), std::back_inserter(due),
        [now](const Ref<Timer>& timer) { return timer->nextMs() <= now; });
    std::stable_sort(due.begin(), due.end(),
        [](const Ref<Timer>& first, const Ref<Timer>& second) { return first->nextMs() < second->nextMs(); });

    for (const Ref<Timer>& timer : due) {
        if (!timer->m_isLive)
            continue;
        // Copied, because cancel() empties the timer's own callback before this one runs.
        const auto callback = timer->m_callback;
        if (!timer->m_repeats || !callback.isLive()) {
            timer->cancel();
        } else {
            const double behind = std::floor((now - timer->m_startMs) / timer->m_periodMs) - timer->m_fired;
            // Period 100, now 1000, 2 fired: behind is 8, so the count grows by 3 to 5 and 5 late
            // firings remain.
            timer->m_fired += 1 + std::max(0.0, behind - 1 - kMostMadeUp);
        }
        guarded("timer", callback);
    }
}

double Timer::msToNext()
{
    double next = std::numeric_limits<double>::infinity();
    for (const Ref<Timer>& timer : timers())
        next = std::min(next, timer->nextMs());
    // Infinity when there are no timers.
    return std::max(0.0, next - Clock::sinceStart());
}

size_t Timer::liveCount() { return timers().size(); }

void Timer::cancelAll()
{
    // The temporary reference keeps the timer alive while cancel() takes it off the list.
    while (!timers().empty())
        Ref<Timer>(timers().back())->cancel();
}
