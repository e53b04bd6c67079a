/*
 * Draws a row of star pictures and swaps one for its lit version when a star is gained. init()
 * fills m_stars, and update() checks its number against that list, so a call before init() does
 * nothing. The quick path swaps at once; the slow one announces the star's place first, swaps a
 * second later and reveals the new star half a second after that.
 */
#include "game/view/panel/godweapon/godToolsClass/GodStarSprite.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/view/control/Place.h"
#include "platform/display/Tween.h"

namespace {

constexpr double kStarSize = 34;
constexpr double kSwapSeconds = 1, kShowSeconds = 0.5;
constexpr const char *kLit = "ui_bg_star_0001", *kUnlit = "ui_bg_star_0000";

}

GodStarSprite::GodStarSprite(int lit, int total, GodStarRow row)
    : curNum(lit)
    , countNum(total)
    , m_row(row)
{
}

void GodStarSprite::init()
{
    for (int index = 0; index < countNum; ++index)
        m_stars.push_back(addStar(index, index < curNum ? kLit : kUnlit));
}

Point GodStarSprite::middleOf(int index) const
{
    // Truncation keeps the star's size whole: scale 0.8 gives 27 and not 27.2. At scale 1 without
    // a gap, index 2 has its middle at 2 * 34 + 17 = 85.
    const double size = std::trunc(kStarSize * m_row.scale);
    const double along = index * (size + m_row.gap) + size / 2;
    return m_row.direction == VERTICAL ? Point { size / 2, along } : Point { along, size / 2 };
}

Ref<Node> GodStarSprite::addStar(int index, const char* texture)
{
    Point middle = middleOf(index);
    if (std::string_view(texture) == kLit && m_row.direction == HORIZONTAL)
        middle.y += m_row.scale;
    return Place::picture(*this, texture, middle, m_row.scale);
}

void GodStarSprite::update(int n, bool playMc)
{
    if (n < 1 || n > std::ssize(m_stars))
        return;
    if (!playMc) {
        light(n - 1);
        return;
    }
    delayedCall(kSwapSeconds, [this, n] { lightSlowly(n - 1); }, { .owner = this });
    const Point middle = middleOf(n - 1);
    // Goes out at once, a second before the swap, so a listener can play its effect on the star
    // while it is still unlit.
    announce(MainEvent::GOD_UPSTAR,
        Value::record({ { "x", x() - pivotX() + middle.x }, { "y", y() - pivotY() + middle.y } }));
}

Ref<Node> GodStarSprite::light(int index)
{
    Ref<Node>& star = m_stars[static_cast<size_t>(index)];
    star->removeFromParent(Disposal::Dispose);
    star = addStar(index, kLit);
    return star;
}

void GodStarSprite::lightSlowly(int index)
{
    Node* const star = light(index).get();
    star->setVisible(false);
    // The star owns this call, which ties it to the node behind the raw pointer.
    delayedCall(kShowSeconds, [star] { star->setVisible(true); }, { .owner = star });
}
