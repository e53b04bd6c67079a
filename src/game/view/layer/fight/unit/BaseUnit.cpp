/*
 * Measures distances between things on the battlefield and puts effects at their places.
 * checkDistance() answers with a gap, an overlap below 0, or kOutOfReach for a target that is
 * ruled out. An effect goes from popEffectOne() through formateEffectAttrs(), which writes pixel
 * positions into the record, to showInLine().
 */
#include "game/view/layer/fight/unit/BaseUnit.h"

#include "game/manager/EffectManager.h"
#include "game/view/layer/fight/FightNumbers.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Bullet.h"

void BaseDisplayModule::clear()
{
    // The member is emptied before disposal, so spr() already gives null while the sprite is being
    // taken down.
    if (const Ref<Container> sprite = std::exchange(m_spr, nullptr)) {
        removeTweensOf(*sprite);
        sprite->removeFromParent();
        sprite->dispose();
    }
}

double BaseUnit::depth() const { return ModelFight::getDepth(x, y, z); }

void BaseUnit::setPos(int newLine, int newX, double newY, int newZ)
{
    line = newLine;
    x = newX;
    y = newY;
    z = newZ;
}

bool BaseUnit::isInvincible(const BaseUnit*) const { return false; }

int BaseUnit::checkDistance(const BaseUnit& source, Reach reach) const
{
    const Bullet* const bullet = source.asBullet();
    if (!bullet && !source.asWarrior())
        return 0;
    if (isInvincible(&source))
        return kOutOfReach;
    // A source at 500 and a unit at 620 with radii 30 are 90 apart; a bullet with radii 20 gets 70
    // at the end.
    const double toEdge = std::abs(static_cast<double>(source.x) - x) - radii;
    if (!bullet)
        return i32(toEdge);

    const bool spansLines = reach == Reach::Area && bullet->aoe >= ModelFight::LINE_X;
    if (bullet->line != line && !spansLines)
        return kOutOfReach;
    // A bullet's z is its middle, a unit's its foot. A bullet 20 high at z 100 spans 90 to 110 and
    // misses a body that ends at 80.
    const double half = bullet->height / 2.0;
    if (reach == Reach::Touch && (bullet->z - half > maxZ() || bullet->z + half < z))
        return kOutOfReach;
    return i32(toEdge - bullet->radii);
}

void BaseUnit::placeEffect(const Value& attrs, int atX, int atY, int atHeight)
{
    attrs.set("x", ModelFight::getPixelX(atX) + attrs["x"].toNumber(0));
    const double offsetY = std::min(attrs["y"].toNumber(0), atHeight * -ModelFight::PIXEL_Z);
    attrs.set("y", ModelFight::getPixelY(atY, atHeight) + offsetY);
}

Value BaseUnit::formateEffectAttrs(const Value& attrs) const
{
    const double align = attrs["align"].toNumber(0.5);
    attrs.set("align", align);
    attrs.set("r", attrs["r"].toNumber(0));
    // Above -1, align is a share of the height: 0.5 on a body 160 high standing at 0 gives 80.
    // Exactly -1 means the ground, and anything lower the unit's own z.
    placeEffect(attrs, x, i32(y), align > -1 ? i32(z + height * align) : align == -1 ? 0 : z);
    return attrs;
}

void BaseUnit::popEffectOne(const Value& attrs) const
{
    if (attrs.isRecord())
        showInLine(line, formateEffectAttrs(attrs), depth());
}

void BaseUnit::showInLine(int atLine, const Value& attrs, double atDepth)
{
    if (const PanelFight* const screen = PanelFight::instance; screen && screen->hasLine(atLine))
        EffectManager::instance().addEffects(screen->getLineEffectObj(atLine, attrs, atDepth));
}
