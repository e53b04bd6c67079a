/*
 * Keeps listeners in one list for each event type and calls them for the target first, then for
 * its ancestors. Each adding gets a growing number from a counter shared by all targets, so a list
 * stays sorted by it and a dispatch can find its place again after a listener has changed the
 * list. A second shared counter follows each adding and removal. Neither counter is locked.
 */
#include "platform/value/Event.h"

namespace {

size_t g_listenerCount = 0;
uint64_t g_addings = 0;

}

EventTarget::~EventTarget()
{
    for (const Listeners& listeners : m_listeners)
        g_listenerCount -= listeners.list.size();
}

size_t EventTarget::listenerCount() { return g_listenerCount; }

EventTarget::Listeners* EventTarget::find(std::string_view type)
{
    const auto place = std::find_if(m_listeners.begin(), m_listeners.end(),
        [&](const Listeners& listeners) { return listeners.type == type; });
    return place == m_listeners.end() ? nullptr : &*place;
}

void EventTarget::on(std::string_view type, EventCallback listener)
{
    // Points into m_listeners, so it holds only until a new type is added there.
    Listeners* listeners = find(type);
    if (!listeners)
        listeners = &m_listeners.emplace_back(Listeners { String(type), {} });
    auto& list = listeners->list;
    // Taken before the dead ones are dropped. Their going was not reported to listeningChanged, so
    // a list that held nothing else still counts as listened to and its next listener is not
    // announced as the first.
    const bool isFirst = list.empty();
    // Those whose owner has gone make room; a new object may stand at the same address and be taken for the
    // old one.
    g_listenerCount -= std::erase_if(list, [](const auto& known) { return !known.second.isLive(); });
    if (std::any_of(list.begin(), list.end(), [&](const auto& known) { return known.second == listener; }))
        return;
    list.emplace_back(++g_addings, std::move(listener));
    ++g_listenerCount;
    if (isFirst)
        listeningChanged(type, true);
}

void EventTarget::off(std::string_view type, const EventCallback& listener)
{
    Listeners* listeners = find(type);
    if (!listeners)
        return;
    auto& list = listeners->list;
    const auto place
        = std::find_if(list.begin(), list.end(), [&](const auto& known) { return known.second == listener; });
    if (place == list.end())
        return;
    const auto old = std::move(*place); // Dies after the change.
    list.erase(place);
    --g_listenerCount;
    if (list.empty())
        listeningChanged(type, false);
}

void EventTarget::off(std::string_view type)
{
    Listeners* listeners = find(type);
    if (!listeners || listeners->list.empty())
        return;
    const auto old = std::exchange(listeners->list, {}); // Dies after the change.
    g_listenerCount -= old.size();
    listeningChanged(type, false);
}

void EventTarget::offAll()
{
    // The lists are emptied and the count is corrected before listeningChanged runs, so an
    // override sees a target without listeners.
    const auto old = std::exchange(m_listeners, {});
    for (const Listeners& listeners : old)
        g_listenerCount -= listeners.list.size();
    for (const Listeners& listeners : old)
        if (!listeners.list.empty())
            listeningChanged(listeners.type, false);
}

bool EventTarget::listensTo(std::string_view type) const
{
    const Listeners* listeners = const_cast<EventTarget*>(this)->find(type);
    return listeners && !listeners->list.empty();
}

void EventTarget::listeningChanged(std::string_view, bool) { }

void EventTarget::callListeners(Event& event)
{
    if (!listensTo(event.type))
        return;
    event.currentTarget = Ref<EventTarget>(this);
    // Goes by the numbers of the addings, as any listener may change the list. What is added from here on
    // waits.
    const uint64_t last = g_addings;
    uint64_t called = 0;
    // Looked up anew each round, since a listener that adds another type may move the lists. With
    // numbers 3, 5 and 8, last is at least 8: if the listener 3 removes 5, the search for the
    // first number above 3 gives 8, and one added meanwhile has a number above last and ends the
    // loop.
    while (const Listeners* const listeners = find(event.type)) {
        const auto next = std::upper_bound(listeners->list.begin(), listeners->list.end(), called,
            [](uint64_t number, const auto& known) { return number < known.first; });
        if (next == listeners->list.end() || next->first > last)
            return;
        called = next->first;
        next->second(event);
    }
}

bool EventTarget::raise(Event& event)
{
    // Holds the target until the end, even if a listener drops the last other reference. The
    // ancestors are held in the same way.
    const Ref<EventTarget> self(this);
    event.target = self;
    std::vector<Ref<EventTarget>> ancestors; // As they are before any handler runs.
    if (event.bubbles)
        for (EventTarget* target = bubbleParent(); target; target = target->bubbleParent())
            ancestors.emplace_back(target);
    callListeners(event);
    for (const auto& target : ancestors) {
        if (event.isStopped())
            break;
        target->callListeners(event);
    }
    return event.isCancelled();
}

bool EventTarget::raise(std::string_view type, Value data)
{
    // Saves making the event when nobody listens. raiseBubbling can't do this, as an ancestor may
    // listen though this target doesn't.
    if (!listensTo(type))
        return false;
    Event event(type, std::move(data));
    return raise(event);
}

bool EventTarget::raiseBubbling(std::string_view type, Value data)
{
    Event event(type, std::move(data));
    event.bubbles = true;
    return raise(event);
}
