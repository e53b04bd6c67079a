#pragma once

#include "platform/value/Scope.h"

#include <optional>
#include <vector>

// What a scheduler moves: tweens, delayed calls, frame clips, particles.
class Animatable : public Cancelable {
public:
    // Answers false when it is done and leaves the scheduler.
    virtual bool advance(double seconds) = 0;
    virtual const Object* target() const { return nullptr; }
    virtual void leftScheduler() { }
};

// Advances its items in the order of adding, so the later of two tweens on one property wins.
// One added during an advance starts with the next, one removed does not move again.
class Scheduler final : public Object {
public:
    static Scheduler& global(); // Advanced by each pass; outlives the display tree.

    void add(Ref<Animatable> item); // Twice is once.
    void remove(const Animatable& item);
    void removeTarget(const Object& target);
    bool hasTarget(const Object& target) const;
    bool contains(const Animatable& item) const;
    void clear();
    void advance(double seconds); // 0 does nothing.

    // Milliseconds as tweens count them: the time advanced so far.
    double elapsed() const { return m_elapsed; }
    size_t count() const;

private:
    struct Entry {
        Ref<Animatable> item;
        uint64_t round; // The advance during which it was added; it starts with the next.
    };
    std::vector<Entry> m_items;
    uint64_t m_round = 0;
    bool m_isAdvancing = false;
    double m_elapsed = 0;
};

// Ends every tween and delayed call of the target, on all schedulers, without completions.
void removeTweensOf(const Object& target);
