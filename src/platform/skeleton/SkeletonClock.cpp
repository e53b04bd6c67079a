#include "platform/skeleton/SkeletonClock.h"

#include "platform/app/Loop.h"
#include "platform/display/Scheduler.h"
#include "platform/skeleton/Skeleton.h"

SkeletonClock::SkeletonClock()
    : m_lastMs(Scheduler::global().elapsed())
{
}

SkeletonClock::~SkeletonClock() { clear(); }

SkeletonClock& SkeletonClock::global()
{
    static auto& clock = *new SkeletonClock; // Skeletons may go after everything else.
    return clock;
}

void SkeletonClock::add(Skeleton& skeleton)
{
    if (skeleton.m_clock == this)
        return;
    skeleton.leaveClock();
    skeleton.m_clock = this;
    skeleton.m_slot = m_skeletons.size();
    m_skeletons.push_back(&skeleton);
    ++m_count;
}

void SkeletonClock::remove(Skeleton& skeleton)
{
    if (skeleton.m_clock != this)
        return;
    drop(skeleton.m_slot);
    closeGaps();
}

bool SkeletonClock::contains(const Skeleton& skeleton) const { return skeleton.m_clock == this; }

void SkeletonClock::drop(size_t slot)
{
    Skeleton* const skeleton = std::exchange(m_skeletons[slot], nullptr);
    if (!skeleton)
        return;
    --m_count;
    skeleton->leftClock();
}

void SkeletonClock::clear()
{
    for (size_t slot = 0; slot < m_skeletons.size(); ++slot)
        drop(slot);
    closeGaps();
}

// Slots stay put during an advance. Outside, gaps are closed when they are half of all, which keeps removing
// cheap.
void SkeletonClock::closeGaps()
{
    if (m_advances > 0 || m_skeletons.size() < 2 * m_count + 16)
        return;
    std::erase(m_skeletons, nullptr);
    for (size_t slot = 0; slot < m_skeletons.size(); ++slot)
        m_skeletons[slot]->m_slot = slot;
}

void SkeletonClock::advance(double seconds)
{
    m_lastMs = Scheduler::global().elapsed();
    if (!(seconds > 0) || !std::isfinite(seconds))
        return;
    const Ref<SkeletonClock> self(this);
    ++m_advances;
    for (size_t slot = 0, count = m_skeletons.size(); slot < count; ++slot)
        if (const Ref<Skeleton> skeleton = m_skeletons[slot])
            guarded("skeleton", [&] { skeleton->advance(seconds); });
    --m_advances;
    closeGaps();
}

// The passes advance the global scheduler by the time that counts, so its clock knows of stops.
void SkeletonClock::advanceByRealTime() { advance((Scheduler::global().elapsed() - m_lastMs) / 1000); }
