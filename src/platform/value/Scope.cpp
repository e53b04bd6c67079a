/*
 * Ends tasks and listeners together with their owner; each addition first drops the entries that
 * are already dead, so the lists do not pile up.
 */
#include "platform/value/Scope.h"

void Scope::add(Ref<Cancelable> task)
{
    std::erase_if(m_tasks, [](const Ref<Cancelable>& known) { return !known->isLive(); });
    m_tasks.push_back(std::move(task));
}

void Scope::listen(EventTarget& target, std::string_view type, EventCallback listener)
{
    std::erase_if(m_listenings, [](const Listening& known) { return !known.target; });
    target.on(type, listener);
    m_listenings.push_back({ &target, String(type), std::move(listener) });
}

void Scope::cancelAll()
{
    // Emptied before the loop, so a cancel() that reaches this scope again cannot disturb it.
    for (const auto& task : std::exchange(m_tasks, {}))
        task->cancel();
    for (const Listening& listening : std::exchange(m_listenings, {}))
        if (const auto target = listening.target.lock())
            target->off(listening.type, listening.listener);
}
