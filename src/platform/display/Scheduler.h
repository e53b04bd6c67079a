#pragma once

#include "platform/value/Scope.h"

#include <vector>

class Scheduler;

// What a scheduler moves: tweens, delayed calls, frame clips, particles. It stands on one scheduler at a
// time.
class Animatable : public Cancelable {
public:
    // Answers false when it is done and leaves the scheduler.
    virtual bool advance(double seconds) = 0;
    // Whose it is: it goes with the tweens of that object. Asked for when a scheduler takes it, and again
    // later.
    virtual const Object* target() const { return nullptr; }
    virtual void joinedScheduler() { }
    virtual void leftScheduler() { }

    Scheduler* scheduler() const { return m_scheduler; }
    void leaveScheduler(); // Harmless off a scheduler.

protected:
    // Changes whenever it joins or leaves, so an item can tell after a callback whether to go on.
    uint64_t stay() const { return m_stay; }

private:
    friend class Scheduler;
    friend class TargetIndex;

    Scheduler* m_scheduler = nullptr;
    size_t m_slot = 0;
    uint64_t m_stay = 0;
    const Object* m_indexedTarget = nullptr; // Only compared; it may be gone.
    Animatable* m_previousOfTarget = nullptr;
    Animatable* m_nextOfTarget = nullptr;
};

// Advances its items in the order of adding, so the later of two tweens on one property wins.
// One added during an advance starts with the next, one removed does not move again.
class Scheduler final : public Object {
public:
    Scheduler() = default;
    ~Scheduler() override;

    static Scheduler& global(); // Advanced by each pass; outlives the display tree.

    void add(Ref<Animatable> item); // Twice is once. One that stands on another scheduler leaves that.
    void remove(const Animatable& item);
    void removeTarget(const Object& target);
    bool hasTarget(const Object& target) const;
    bool contains(const Animatable& item) const { return item.m_scheduler == this; }
    void clear();
    void advance(double seconds); // 0 does nothing.

    // Milliseconds as tweens count them: the time advanced so far.
    double elapsed() const { return m_elapsed; }
    size_t count() const { return m_count; }

private:
    void drop(size_t slot);
    void closeGaps();

    std::vector<Ref<Animatable>> m_items; // Null where one has left.
    size_t m_count = 0;
    int m_advances = 0; // Under way; they may nest.
    double m_elapsed = 0;
};

// Ends every tween and delayed call of the target, on all schedulers, without completions.
void removeTweensOf(const Object& target);
