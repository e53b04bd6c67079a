/*
 * Shows an effect and lays a quad of the given size over it, which takes the touches in its place.
 * The button's size therefore doesn't depend on what the effect draws, and it works without an
 * effect too.
 */
#include "game/view/control/C_EffButton.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "platform/display/Quad.h"

C_EffButton::C_EffButton(const Value& attrs, double w, double h)
    : m_attrs(attrs)
    , m_width(w)
    , m_height(h)
{
}

void C_EffButton::init()
{
    m_effect = EffectManager::instance().addEffectOne(m_attrs);
    if (m_effect)
        addChildAt(m_effect, 0);
    m_area = Tools::getQuad(static_cast<int>(m_width), static_cast<int>(m_height), 0, 0, 0, 0, true);
    m_area->setTouchable(true);
    m_area->on("touch", this, &C_EffButton::touched);
    addChild(m_area);
}

void C_EffButton::touched(Event& event)
{
    const Ref<Touch> touch = static_cast<TouchEvent&>(event).touch(*m_area);
    if (!touch || touch->phase != TouchPhase::Ended || touch->isBrokenOff)
        return;
    // Just a release inside the quad counts, so a finger that slides off first triggers nothing.
    if (bounds(m_area.get()).contains(m_area->toLocal(touch->global)))
        raiseBubbling("triggered", Value::record({ { "x", touch->global.x }, { "y", touch->global.y } }));
}

void C_EffButton::clear()
{
    Tools::clearDisplayObject(std::exchange(m_effect, nullptr), std::exchange(m_area, nullptr));
    Component::clear();
}
