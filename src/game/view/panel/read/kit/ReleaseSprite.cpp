/*
 * Tears down event targets and sprites in one call. Listeners added through Releasing go both onto
 * the target and into the record here, and the record is what lets them be taken off together.
 * Both destroy() methods raise the destroy event before they empty the record, so recorded
 * listeners still hear it.
 */
#include "game/view/panel/read/kit/ReleaseSprite.h"

#include "platform/app/Clock.h"
#include "platform/display/Filter.h"

EventCollect::EventCollect(EventTarget& target)
    : m_target(&target)
{
}

void EventCollect::addEventListener(std::string_view type, const EventCallback& listener)
{
    if (m_target)
        m_records[String(type)].push_back(listener);
}

void EventCollect::removeEventListener(std::string_view type, const EventCallback& listener)
{
    const auto records = m_records.find(type);
    if (records == m_records.end())
        return;
    if (const auto record = std::ranges::find(records->second, listener); record != records->second.end())
        records->second.erase(record);
    if (records->second.empty())
        m_records.erase(records);
}

void EventCollect::removeAllTypeEvent(std::string_view type)
{
    // removeAllEvent() passes a view of a key inside the map. The extracted node keeps that key
    // and its listeners alive until the loop ends.
    if (const auto records = m_records.extract(String(type)))
        for (const EventCallback& listener : records.mapped())
            m_target->off(records.key(), listener);
}

void EventCollect::removeAllEvent()
{
    while (!m_records.empty())
        removeAllTypeEvent(m_records.begin()->first);
}

void EventCollect::destroy()
{
    removeAllEvent();
    m_target = nullptr;
}

void ReleaseEventDispatcher::destroy()
{
    // Stops a second call made from within the announcement, while destroyed() still answers
    // false.
    if (std::exchange(m_isEnding, true))
        return;
    // A listener may drop the last reference during the announcement.
    const Ref<Object> self(this);
    announceDestroy();
    m_isDestroyed = true;
    m_data = {};
    m_events.destroy();
}

ReleaseSprite::ReleaseSprite()
{
    declareAccessor({ "data", "Value", [this] { return data(); }, [this](const Value& to) { setData(to); } });
    declareAccessor({ "destroyed", "bool", [this] { return destroyed(); }, {} });
    declareAccessor({ "blinking", "bool", {}, [this](const Value& to) { setBlinking(to.toBool()); } });
}

void ReleaseSprite::setBlinking(bool blinks)
{
    if (blinks) {
        on("frame", this, &ReleaseSprite::blink);
    } else {
        off("frame", this, &ReleaseSprite::blink);
        setFilter(nullptr);
    }
}

void ReleaseSprite::blink(Event&)
{
    constexpr double kOffset = 0.1;
    // Swings between 1.0 and 1.5.
    const double light = 1.25 + 0.25 * std::sin(Clock::sinceStart() * 0.01);
    setFilter(make<ColorMatrixFilter>(ColorMatrixFilter::Values {
        light, 0, 0, 0, kOffset, 0, light, 0, 0, kOffset, 0, 0, light, 0, kOffset, 0, 0, 0, 1, 0 }));
}

void ReleaseSprite::destroy()
{
    if (std::exchange(m_isDestroyed, true))
        return;
    const Ref<Object> self(this);
    // The blink listener was added with on() alone, so emptying the record would leave it.
    setBlinking(false);
    announceDestroy();
    removeFromParent();
    m_data = {};
    m_events.destroy();
    removeChildren();
}
