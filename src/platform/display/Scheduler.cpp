#include "platform/display/Scheduler.h"

#include "platform/app/Loop.h"

// Finds the items of a target on all schedulers without a search: a chain through the items for each target.
class TargetIndex {
public:
    static void add(Animatable& item)
    {
        item.m_indexedTarget = item.target();
        if (!item.m_indexedTarget)
            return;
        Animatable*& first = firsts()[item.m_indexedTarget];
        item.m_previousOfTarget = nullptr;
        item.m_nextOfTarget = first;
        if (first)
            first->m_previousOfTarget = &item;
        first = &item;
    }

    static void remove(Animatable& item)
    {
        if (!item.m_indexedTarget)
            return;
        if (item.m_nextOfTarget)
            item.m_nextOfTarget->m_previousOfTarget = item.m_previousOfTarget;
        if (item.m_previousOfTarget)
            item.m_previousOfTarget->m_nextOfTarget = item.m_nextOfTarget;
        else if (item.m_nextOfTarget)
            firsts()[item.m_indexedTarget] = item.m_nextOfTarget;
        else
            firsts().erase(item.m_indexedTarget);
        item.m_indexedTarget = nullptr;
        item.m_previousOfTarget = item.m_nextOfTarget = nullptr;
    }

    // Null stands for any scheduler.
    static std::vector<Ref<Animatable>> find(const Object& target, const Scheduler* scheduler)
    {
        std::vector<Ref<Animatable>> found;
        const auto place = firsts().find(&target);
        // An item whose target has gone may still stand under the address that a new object has now.
        for (Animatable* item = place == firsts().end() ? nullptr : place->second; item;
             item = item->m_nextOfTarget)
            if ((!scheduler || item->m_scheduler == scheduler) && item->target() == &target)
                found.emplace_back(item);
        return found;
    }

private:
    static std::unordered_map<const Object*, Animatable*>& firsts()
    {
        static auto& map = *new std::unordered_map<const Object*, Animatable*>; // Outlives all schedulers.
        return map;
    }
};

void Animatable::leaveScheduler()
{
    if (m_scheduler)
        m_scheduler->remove(*this);
}

Scheduler::~Scheduler() { clear(); }

Scheduler& Scheduler::global()
{
    static auto& scheduler = *new Scheduler; // Never destroyed: its items may need what is gone by then.
    return scheduler;
}

void Scheduler::add(Ref<Animatable> item)
{
    if (!item || item->m_scheduler == this)
        return;
    item->leaveScheduler();
    item->m_scheduler = this;
    item->m_slot = m_items.size();
    ++item->m_stay;
    ++m_count;
    TargetIndex::add(*item);
    m_items.push_back(item);
    item->joinedScheduler();
}

void Scheduler::remove(const Animatable& item)
{
    if (item.m_scheduler == this)
        drop(item.m_slot);
    closeGaps();
}

void Scheduler::drop(size_t slot)
{
    const Ref<Animatable> item = std::exchange(m_items[slot], nullptr);
    if (!item)
        return;
    TargetIndex::remove(*item);
    item->m_scheduler = nullptr;
    ++item->m_stay;
    --m_count;
    item->leftScheduler();
}

// Slots stay put during an advance. Outside, gaps are closed when they are half of all, which keeps removing
// cheap.
void Scheduler::closeGaps()
{
    if (m_advances > 0 || m_items.size() < 2 * m_count + 16)
        return;
    std::erase(m_items, nullptr);
    for (size_t slot = 0; slot < m_items.size(); ++slot)
        m_items[slot]->m_slot = slot;
}

void Scheduler::removeTarget(const Object& target)
{
    for (const Ref<Animatable>& item : TargetIndex::find(target, this))
        remove(*item);
}

bool Scheduler::hasTarget(const Object& target) const { return !TargetIndex::find(target, this).empty(); }

void Scheduler::clear()
{
    ++m_advances; // The end of one may make others leave, and no slot may move meanwhile.
    for (size_t slot = 0, count = m_items.size(); slot < count; ++slot)
        drop(slot);
    --m_advances;
    closeGaps();
}

void Scheduler::advance(double seconds)
{
    if (!(seconds > 0) || !std::isfinite(seconds))
        return;
    const Ref<Scheduler> self(this);
    m_elapsed += seconds * 1000;
    ++m_advances;
    // What is added meanwhile stands behind and waits for the next advance.
    for (size_t slot = 0, count = m_items.size(); slot < count; ++slot) {
        const Ref<Animatable> item = m_items[slot];
        if (!item)
            continue;
        bool isDone = false;
        guarded("scheduler", [&] { isDone = !item->advance(seconds); });
        if (isDone && m_items[slot] == item)
            drop(slot);
    }
    --m_advances;
    closeGaps();
}

void removeTweensOf(const Object& target)
{
    for (const Ref<Animatable>& item : TargetIndex::find(target, nullptr))
        item->leaveScheduler();
}
