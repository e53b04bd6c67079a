/*
 * Runs a callback once its delay has passed, a set number of times or endlessly. delayedCall()
 * adds the call to a scheduler, whose advances collect time until calls are due. The callback may
 * cancel the call or change its stay in the scheduler, so advance() checks both after each run.
 */
#include "platform/display/Tween.h"

namespace {

// Ten advances of 0.1 add up to 0.9999999999999999, which must still count as 1.
constexpr double kTolerance = 1e-6; // As for tweens.

class DelayedCall final : public Animatable {
public:
    DelayedCall(double seconds, Callback<void()> callback, const DelayOptions& options)
        : m_seconds(seconds > 0 && std::isfinite(seconds) ? seconds : 0)
        , m_callback(std::move(callback))
        , m_callsLeft(options.repeatCount)
        , m_isEndless(options.repeatCount <= 0)
        , m_owner(options.owner)
    {
    }

    bool advance(double seconds) override;
    const Object* target() const override { return m_owner.get(); }
    void cancel() override
    {
        const Ref<DelayedCall> self(this);
        leaveScheduler();
        m_callback = nullptr;
    }
    bool isLive() const override { return scheduler() && isWanted(); }

private:
    bool isWanted() const { return m_callback.isLive() && !m_owner.expired(); }

    double m_seconds;
    Callback<void()> m_callback;
    int m_callsLeft;
    bool m_isEndless;
    Weak<Object> m_owner;
    double m_time = 0; // Since the last call was due.
};

bool DelayedCall::advance(double seconds)
{
    const Ref<DelayedCall> self(this);
    // Keeps the owner alive while the callback runs.
    const Ref<Object> owner = m_owner.lock();
    const uint64_t stay = this->stay();
    m_time += seconds;
    // Catches up after a long advance: with 0.5 seconds between calls, an advance of 1.2 calls
    // twice and keeps 0.2 for the next.
    while (isWanted() && m_time >= m_seconds - kTolerance) {
        m_time -= m_seconds;
        if (!m_isEndless && --m_callsLeft == 0) {
            // Taken out and unscheduled first, so the call is no longer live while its last
            // callback runs.
            const auto callback = std::exchange(m_callback, nullptr);
            leaveScheduler();
            callback();
            return false;
        }
        m_callback();
        if (this->stay() != stay)
            return true;
        if (m_isEndless && m_seconds < kTolerance) { // Too short to be measured: once an advance.
            m_time = 0;
            break;
        }
    }
    return isWanted();
}

}

Ref<Animatable> delayedCall(double seconds, Callback<void()> callback, DelayOptions options)
{
    const auto call = make<DelayedCall>(seconds, std::move(callback), options);
    (options.scheduler ? *options.scheduler : Scheduler::global()).add(call);
    return call;
}
