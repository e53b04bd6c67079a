/*
 * Tells a tap from a drag for the small cells and runs their tooltip. A cell passes its touches to
 * notePress before it asks isTap, and the flag m_isDescribed ties each closing to an opening by
 * this cell.
 */
#include "game/view/control/ItemCell.h"

#include "game/base/Shorthand.h"
#include "game/view/control/Tap.h"
#include "game/view/panel/bag/ModelBag.h"
#include "platform/display/Touch.h"

namespace {

constexpr std::string_view kTooltip = "PanelDescription";

}

void ItemCell::clear()
{
    endDescription(); // The touch that would close it is no longer heard.
    ItemBase::clear();
}

void ItemCell::notePress(const Touch& touch)
{
    if (touch.phase == TouchPhase::Began) {
        m_pressedAt = touch.global;
        m_wasDragged = false;
    } else if (!isWithinTap(touch.global, m_pressedAt)) {
        // Stays set until the next press, so a finger that wanders off and comes back is still no
        // tap.
        m_wasDragged = true;
    }
}

bool ItemCell::isInside(const Touch& touch) const
{
    return Rect { 0, 0, kSize, m_boxHeight }.contains(touch.position(*this));
}

void ItemCell::describe(const Touch& touch)
{
    if (touch.phase == TouchPhase::Ended || !isInside(touch)) {
        endDescription();
        return;
    }
    if (touch.phase != TouchPhase::Began)
        return;
    ModelBag& bag = model<ModelBag>();
    bag.description = data();
    bag.descPoint = touch.global;
    m_isDescribed = true;
    showPanel(kTooltip);
}

void ItemCell::endDescription()
{
    // The flag is cleared as it is read, so repeated calls close the panel once.
    if (std::exchange(m_isDescribed, false))
        closePanel(kTooltip);
}
