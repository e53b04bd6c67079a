#pragma once

#include "platform/native/NativeNodes.h"

#include <map>

// What can be emptied for good in one call.
class IDestroy {
public:
    virtual void destroy() = 0;
    virtual bool destroyed() const = 0;

protected:
    ~IDestroy() = default;
};

// What carries a value for whoever uses it.
class IData {
public:
    virtual Value data() const = 0;
    virtual void setData(const Value& data) = 0;

protected:
    ~IData() = default;
};

class ReleaseEvent final : public Event {
public:
    static constexpr std::string_view DESTROY = "destroy";
    using Event::Event;
};

// The listeners that were added to one target, so that they can be taken off together.
class EventCollect final : public IDestroy {
public:
    explicit EventCollect(EventTarget& target);

    void addEventListener(std::string_view type, const EventCallback& listener); // Only records it.
    void removeEventListener(std::string_view type, const EventCallback& listener);
    void removeAllTypeEvent(std::string_view type); // These two take them off the target too.
    void removeAllEvent();

    void destroy() override;
    bool destroyed() const override { return !m_target; }

private:
    EventTarget* m_target;
    std::map<String, std::vector<EventCallback>, std::less<>> m_records;
};

// Adds recorded listeners and data to a kind of event target.
template <class Target> class Releasing : public Target, public IData, public IDestroy {
public:
    void addEventListener(std::string_view type, const EventCallback& listener)
    {
        this->on(type, listener);
        m_events.addEventListener(type, listener);
    }
    void removeEventListener(std::string_view type, const EventCallback& listener)
    {
        this->off(type, listener);
        m_events.removeEventListener(type, listener);
    }
    void removeAllTypeEvent(std::string_view type) { m_events.removeAllTypeEvent(type); }
    void removeAllEvent() { m_events.removeAllEvent(); }

    Value data() const override { return m_data; }
    void setData(const Value& data) override { m_data = data; }
    void destroy() override = 0;
    bool destroyed() const override { return m_isDestroyed; }

protected:
    void announceDestroy()
    {
        ReleaseEvent event(ReleaseEvent::DESTROY);
        this->raise(event);
    }

    EventCollect m_events { *this };
    Value m_data;
    bool m_isDestroyed = false;
};

// The same for what is not shown.
class ReleaseEventDispatcher : public Releasing<EventTarget> {
public:
    void destroy() override;

private:
    bool m_isEnding = false;
};

// A container of the native layer that lets go of listeners, children and data in one destroy().
class ReleaseSprite : public Releasing<NativeSprite> {
public:
    // A value that can be read, written or both by its name.
    struct Accessor {
        String name, type;
        std::function<Value()> read;
        std::function<void(const Value&)> write;
    };

    ReleaseSprite();

    void setBlinking(bool blinks);
    const std::vector<Accessor>& accessors() const { return m_accessors; }
    void destroy() override;

protected:
    void declareAccessor(Accessor accessor) { m_accessors.push_back(std::move(accessor)); }

private:
    void blink(Event&);

    std::vector<Accessor> m_accessors;
};
