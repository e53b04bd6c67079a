/*
 * Lays an unseen quad over a part of the parent and calls back when a touch on it ends by the
 * rule. The press point is kept when the touch begins and compared when it ends. A touch that was
 * broken off, or that ends while something around the area scrolls, is dropped.
 */
#include "game/view/control/TouchArea.h"

#include "game/view/control/Tap.h"
#include "platform/display/Quad.h"
#include "platform/display/Touch.h"
#include "platform/ui/ScrollContainer.h"

namespace {

class TouchArea final : public Container {
public:
    TouchArea(const Rect& box, Callback<void()> onTouch, TouchRule rule)
        : m_onTouch(std::move(onTouch))
        , m_rule(rule)
    {
        addChild(make<Quad>(box.width, box.height, 0, 0));
        setPosition(box.x, box.y);
        on(TouchEvent::kType, this, &TouchArea::touched);
    }

private:
    void touched(Event& event)
    {
        const auto touch = static_cast<TouchEvent&>(event).touch(*this);
        if (touch && touch->phase == TouchPhase::Began)
            m_pressedAt = touch->global;
        if (touch && touch->phase == TouchPhase::Ended && !touch->isBrokenOff && isRight(*touch)
            && !ScrollContainer::isScrollingAround(*this))
            m_onTouch();
    }
    bool isRight(const Touch& touch) const
    {
        // A plain pointer: the node has to live as long as the area takes touches.
        const Node& goal = m_rule.endsOn ? *m_rule.endsOn : *this;
        // From (100, 100) to (125, 140) is no tap: 40 on one axis exceeds the reach of 30.
        return goal.measure().contains(touch.position(goal))
            && (!m_rule.isTap || isWithinTap(touch.global, m_pressedAt));
    }

    const Callback<void()> m_onTouch;
    const TouchRule m_rule;
    Point m_pressedAt;
};

}

Ref<Node> placeTouchArea(Container& parent, const Rect& box, Callback<void()> onTouch, TouchRule rule)
{
    const auto area = make<TouchArea>(box, std::move(onTouch), rule);
    parent.addChild(area);
    return area;
}
