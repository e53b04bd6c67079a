#pragma once

#include "platform/value/Object.h"

#include <vector>

class Skeleton;

// Moves skeletons. It does not keep them alive, and each stands on one clock at a time.
class SkeletonClock final : public Object {
public:
    SkeletonClock();
    ~SkeletonClock() override;

    static SkeletonClock& global(); // For whatever belongs to no battle; the game's root advances it.

    void add(Skeleton& skeleton); // Twice is once. One that stands on another clock leaves that.
    void remove(Skeleton& skeleton);
    bool contains(const Skeleton& skeleton) const;
    void clear();
    size_t count() const { return m_count; }

    // Skeletons may be added, removed and disposed meanwhile; one added then starts with the next advance.
    void advance(double seconds);
    // By the real time since the last advance. A second call in one pass adds nothing, and the time while the
    // tree was stopped is left out.
    void advanceByRealTime();

private:
    void drop(size_t slot);
    void closeGaps();

    std::vector<Skeleton*> m_skeletons; // Null where one has left.
    size_t m_count = 0;
    int m_advances = 0; // Under way; they may nest.
    double m_lastMs; // On the clock of the passes.
};
