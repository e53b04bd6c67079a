#pragma once

#include "platform/value/Callback.h"
#include "platform/value/Value.h"

#include <vector>

class EventTarget;

// What listeners get. Raising is synchronous and may nest.
class Event {
public:
    explicit Event(std::string_view type, Value data = {})
        : type(type)
        , data(std::move(data))
    {
    }
    virtual ~Event() = default;

    String type;
    Value data;
    bool bubbles = false;
    bool cancelable = false;
    Ref<EventTarget> target; // Where it was raised.
    Ref<EventTarget> currentTarget; // Whose listener runs now.

    void stop() { m_isStopped = true; } // The listeners of this target still run, ancestors don't.
    void cancel() { m_isCancelled = m_isCancelled || cancelable; }
    bool isStopped() const { return m_isStopped; }
    bool isCancelled() const { return m_isCancelled; }

private:
    bool m_isStopped = false;
    bool m_isCancelled = false;
};

using EventCallback = Callback<void(Event&)>;

// Something that raises events. Listeners are called in order of adding; one removed before its turn is not
// called, one added during a dispatch waits for the next.
class EventTarget : public Object {
public:
    ~EventTarget() override;

    // Adding a listener twice to one type keeps one.
    void on(std::string_view type, EventCallback listener);
    template <class T, class U> void on(std::string_view type, T* object, void (U::*method)(Event&))
    {
        on(type, EventCallback(object, method));
    }
    void off(std::string_view type, const EventCallback& listener);
    template <class T, class U> void off(std::string_view type, T* object, void (U::*method)(Event&))
    {
        off(type, EventCallback(object, method));
    }
    void off(std::string_view type); // All of this type, whoever added them.
    virtual void offAll();
    bool listensTo(std::string_view type) const;

    // Answers whether the event was cancelled. A bubbling event goes on to bubbleParent().
    bool raise(Event& event);
    bool raise(std::string_view type, Value data = {});
    bool raiseBubbling(std::string_view type, Value data = {});

    static size_t listenerCount(); // Of all targets together, to find leaks.

protected:
    virtual EventTarget* bubbleParent() const { return nullptr; }
    // Called when the first listener of a type comes and when the last one goes.
    virtual void listeningChanged(std::string_view type, bool isListening);
    // Runs the listeners of this target only.
    void callListeners(Event& event);

private:
    struct Listeners {
        String type;
        std::vector<std::pair<uint64_t, EventCallback>> list; // With the number of the adding.
    };
    Listeners* find(std::string_view type);

    std::vector<Listeners> m_listeners;
};
