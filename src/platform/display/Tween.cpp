#include "platform/display/Tween.h"

#include "platform/app/Loop.h"

namespace {

// A time missed by less than this counts as reached: sums of frame times are never exact.
constexpr double kTolerance = 1e-6;

double counted(double seconds) { return std::isfinite(seconds) ? seconds : 0; }

}

Tween::Tween(Object* target, Value record, double seconds, Goals goals, TweenOptions options)
    : m_target(target)
    , m_heldTarget(target)
    , m_record(std::move(record))
    , m_seconds(counted(seconds))
    , m_delay(counted(options.delay))
    , m_time(-m_delay)
    , m_options(std::move(options))
    , m_easing(m_options.ownEasing ? m_options.ownEasing : easingByName(m_options.easing))
{
    m_options.easing = {}; // The text may not live as long as the tween.
    m_tracks.reserve(goals.size());
    for (auto& [name, end] : goals) {
        const NumberProperty* const property = target ? target->numberProperty(name) : nullptr;
        if (target && !property)
            logLine("tween", "no such property: " + name);
        else
            m_tracks.push_back({ std::move(name), property, end, end });
    }
}

Ref<Tween> Tween::to(Object& target, double seconds, Goals goals, TweenOptions options, Scheduler* scheduler)
{
    const auto tween
        = Ref<Tween>::adopt(new Tween(&target, {}, seconds, std::move(goals), std::move(options)));
    (scheduler ? *scheduler : Scheduler::global()).add(tween);
    return tween;
}

Ref<Tween> Tween::to(
    const Value& record, double seconds, Goals goals, TweenOptions options, Scheduler* scheduler)
{
    const auto tween = Ref<Tween>::adopt(
        new Tween(record.object(), record, seconds, std::move(goals), std::move(options)));
    (scheduler ? *scheduler : Scheduler::global()).add(tween);
    return tween;
}

Ref<Tween> Tween::unscheduled(Object& target, double seconds, Goals goals, TweenOptions options)
{
    const auto tween
        = Ref<Tween>::adopt(new Tween(&target, {}, seconds, std::move(goals), std::move(options)));
    tween->m_isByHand = true;
    return tween;
}

void Tween::joinedScheduler()
{
    m_isByHand = false;
    m_heldTarget = m_target.lock();
}

// Off the scheduler it holds its target weakly: targets often hold their tweens.
void Tween::leftScheduler() { m_heldTarget = nullptr; }

void Tween::cancel()
{
    const Ref<Tween> self(this);
    m_isDone = true;
    leaveScheduler();
    m_heldTarget = nullptr;
    m_options = {};
}

bool Tween::advance(double seconds)
{
    const Ref<Tween> self(this);
    const Ref<Object> target = m_target.lock(); // Callbacks may drop the last other reference to it.
    if (m_isDone || m_target.expired())
        return false;
    const uint64_t stay = this->stay();
    const auto goesOn = [&] { return !m_isDone && this->stay() == stay; };

    m_time += seconds;
    if (!m_hasBegun) {
        if (m_time < -kTolerance)
            return true;
        begin();
        m_options.onStart();
    }
    const double length = std::max(m_seconds, 0.0);
    const bool isEndless = m_options.repeatCount <= 0;
    while (goesOn()) {
        if (m_time < length - kTolerance) {
            show(std::max(m_time, 0.0) / length);
            break;
        }
        show(1);
        if (!goesOn())
            break;
        ++m_pass;
        if (!isEndless && m_pass >= m_options.repeatCount) {
            finish();
            break;
        }
        m_time -= length;
        m_options.onRepeat();
        // What is too short to be measured makes one pass an advance when it is endless, else all at once.
        if (length < kTolerance ? isEndless : m_time <= kTolerance)
            break;
    }
    return !m_isDone;
}

void Tween::begin()
{
    m_hasBegun = true;
    for (Track& track : m_tracks)
        track.start = track.property ? track.property->read(*m_target.get())
                                     : m_record[track.name].toNumber(track.end);
}

void Tween::show(double ratio)
{
    const bool isBack = runsBack();
    const bool isEnd = ratio >= 1; // Exact, whatever the easing makes of it.
    m_progress = isEnd ? (isBack ? 0 : 1) : m_easing(isBack ? 1 - ratio : ratio);
    for (const Track& track : m_tracks) {
        const double value = !isEnd ? track.start + (track.end - track.start) * m_progress
            : isBack                ? track.start
                                    : track.end;
        if (track.property)
            track.property->write(*m_target.get(), value);
        else
            m_record.set(track.name, value);
    }
    // A failure at the end of a pass must not keep the tween from ending.
    guarded("tween", [this] { m_options.onUpdate(m_progress); });
}

void Tween::finish()
{
    m_isDone = true;
    const auto onComplete = m_options.onComplete;
    m_options = {}; // Callbacks may hold what holds this tween.
    leaveScheduler();
    m_heldTarget = nullptr;
    onComplete();
}
