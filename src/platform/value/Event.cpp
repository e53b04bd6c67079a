#include "platform/value/Event.h"

namespace {

size_t g_listenerCount = 0;

}

EventTarget::~EventTarget()
{
    for (const Listeners& listeners : m_listeners)
        g_listenerCount -= listeners.list.size();
}

size_t EventTarget::listenerCount() { return g_listenerCount; }

EventTarget::Listeners* EventTarget::find(std::string_view type)
{
    const auto place = std::find_if(
        m_listeners.begin(), m_listeners.end(), [&](const Listeners& listeners) { return listeners.type == type; });
    return place == m_listeners.end() ? nullptr : &*place;
}

void EventTarget::on(std::string_view type, EventCallback listener)
{
    static uint64_t addings = 0;
    Listeners* listeners = find(type);
    if (!listeners)
        listeners = &m_listeners.emplace_back(Listeners { String(type), {} });
    const bool isFirst = listeners->list.empty();
    for (const auto& known : listeners->list)
        if (known.second == listener)
            return;
    listeners->list.emplace_back(++addings, std::move(listener));
    ++g_listenerCount;
    if (isFirst)
        listeningChanged(type, true);
}

void EventTarget::off(std::string_view type, const EventCallback& listener)
{
    Listeners* listeners = find(type);
    if (!listeners)
        return;
    const auto removed = std::erase_if(listeners->list, [&](const auto& known) { return known.second == listener; });
    g_listenerCount -= removed;
    if (removed && listeners->list.empty())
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
    const Listeners* listeners = find(event.type);
    if (!listeners || listeners->list.empty())
        return;
    event.currentTarget = Ref<EventTarget>(this);
    // Walks a copy and asks before each call whether the listener still stands as it was added.
    const auto list = listeners->list;
    for (const auto& [adding, listener] : list) {
        listeners = find(event.type);
        if (!listeners)
            return;
        const bool stands = std::any_of(listeners->list.begin(), listeners->list.end(),
            [number = adding](const auto& known) { return known.first == number; });
        if (stands)
            listener(event);
        if (event.isStoppedAtOnce())
            return;
    }
}

bool EventTarget::raise(Event& event)
{
    const Ref<EventTarget> self(this);
    event.target = self;
    std::vector<Ref<EventTarget>> path { self };
    if (event.bubbles)
        for (EventTarget* target = bubbleParent(); target; target = target->bubbleParent())
            path.emplace_back(target);
    for (const auto& target : path) {
        target->callListeners(event);
        if (event.isStopped())
            break;
    }
    return event.isCancelled();
}

bool EventTarget::raise(std::string_view type, Value data)
{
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
