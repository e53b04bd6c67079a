/*
 * Answers which touches concern a node and where they lie in its space. Stage fills in the touches
 * and their chains; the queries here go through the event's list in order and return the first
 * match, or all of them.
 */
#include "platform/display/Touch.h"

#include "platform/display/Node.h"

// Worked out anew at each call, so it follows a node that has moved since the touch.
Point Touch::position(const Node& space) const { return space.toLocal(global); }

Point Touch::previousPosition(const Node& space) const { return space.toLocal(previousGlobal); }

bool Touch::isOn(const Node& node) const
{
    return std::find(m_chain.begin(), m_chain.end(), &node) != m_chain.end();
}

TouchEvent::TouchEvent(std::vector<Ref<Touch>> touches)
    : Event(kType)
    , m_touches(std::move(touches))
{
    bubbles = true;
}

Ref<Touch> TouchEvent::touch(const Node& node) const
{
    for (const Ref<Touch>& touch : m_touches)
        if (touch->isOn(node))
            return touch;
    return nullptr;
}

Ref<Touch> TouchEvent::touch(const Node& node, TouchPhase phase) const
{
    for (const Ref<Touch>& touch : m_touches)
        if (touch->phase == phase && touch->isOn(node))
            return touch;
    return nullptr;
}

std::vector<Ref<Touch>> TouchEvent::touches(const Node& node, TouchPhase phase) const
{
    std::vector<Ref<Touch>> found;
    for (const Ref<Touch>& touch : m_touches)
        if (touch->phase == phase && touch->isOn(node))
            found.push_back(touch);
    return found;
}
