#pragma once

#include "platform/value/Event.h"

#include <vector>

// Something under way that can be called off: tween, delayed call, timer, load, request.
// Calling it off silences it; no callback comes afterwards.
class Cancelable : public Object {
public:
    virtual void cancel() = 0;
    virtual bool isLive() const = 0;
};

// Ends with its owner all that was begun under it.
class Scope {
public:
    Scope() = default;
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;
    ~Scope() { cancelAll(); }

    template <class T> Ref<T> own(Ref<T> task)
    {
        add(task);
        return task;
    }
    void listen(EventTarget& target, std::string_view type, EventCallback listener);
    void cancelAll();

private:
    void add(Ref<Cancelable> task);

    struct Listening {
        Weak<EventTarget> target;
        String type;
        EventCallback listener;
    };
    std::vector<Ref<Cancelable>> m_tasks;
    std::vector<Listening> m_listenings;
};
