/*
 * Flies a projectile tick by tick and hands its attributes to the warriors it meets. resetBullet()
 * begins a leg of the flight by aiming and testing for a hit at once; checkAction() then moves,
 * tests and lets it fall in each tick. A hit runs from checkHit() through hitAoe() to hitTarget(),
 * and a bounce begins a new leg by way of retarget(). m_isSpent ends all this: once it is set,
 * ticks and bursts do nothing, and the bullet waits for clear().
 */
#include "game/view/layer/fight/unit/Bullet.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/unit/Find.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "platform/display/Tween.h"

namespace {

constexpr int kMostBursts = 500; // An instant bounce makes them all in one call.
constexpr int kBounceBack = 2; // It may return to all but the unit that it comes from.
constexpr double kFlatDepthSpeed = 300;
constexpr double kFadeHeight = 100;
constexpr double kAreaEffectInterval = 0.05;

int whole(const Value& value) { return i32(value.toNumber(0)); }

}

// A missing or zero speed makes the shot instant, and a missing or zero "bang" means one burst.
Bullet::Bullet(Warrior& owner, BaseUnit& aim, const Value& attrs)
    : source(&owner)
    , target(&aim)
    , aimTeam(whole(attrs["team"]))
    , baseSpeed(whole(attrs["bs"]) != 0 ? whole(attrs["bs"]) : kInstant)
    , xAccSpeed(whole(attrs["bsa"]))
    , zAccSpeed(whole(attrs["bza"]))
    , zSpeedFloat(attrs["bzf"].toNumber(0))
    , guide(attrs["bg"].toNumber(0))
    , flat(whole(attrs["flat"]))
    , free(whole(attrs["free"]))
    , aoe(whole(attrs["aoe"]))
    , bounce(whole(attrs["bnc"]))
    , bang(whole(attrs["bang"]) != 0 ? std::min(whole(attrs["bang"]), kMostBursts) : 1)
    , fade(attrs["fade"].toNumber(0))
    , delay(attrs["delay"].toNumber(0))
    , bAttrs(owner, attrs)
    , effectAttrs(EffectManager::instance().getAttrs(attrs["e"].toText()))
{
    // Set before placeAtFirePoint(), which mirrors the fire point by team. The size has to be
    // known before resetBullet() makes the first hit test.
    team = owner.team;
    radii = whole(attrs["bw"]) / 2;
    height = whole(attrs["bh"]);
    behind = effectAttrs["b"]["behind"].toBool();
    placeAtFirePoint(attrs);
    resetBullet();
}

Bullet::~Bullet() = default;

void Bullet::placeAtFirePoint(const Value& attrs)
{
    const double ahead = i32(attrs["bx"].toNumber(0) * source->bossScale());
    const int reach = whole(attrs["reach"]), range = whole(attrs["range"]);
    rangeMax = i32((reach != 0 ? std::max(reach, range) : range) + std::abs(ahead));

    double startX = source->x + (team == 2 ? -ahead : ahead);
    // A shot of team 1 from x 100 with 80 ahead would start at 180. With its target at 150 it
    // starts at 149 and still flies right.
    if (aimTeam != team) // It never starts behind its target.
        startX = aimTeam == 2 ? std::min(startX, target->x - 1.0) : std::max(startX, target->x + 1.0);
    // The height is kept at 1 or more because checkHit() spends a bullet that is at 0 or below
    // after a hit.
    const int startZ = i32(attrs["bz"].toNumber(0) * source->bossScale() + source->focusZ());
    setPos(target->line, i32(startX), i32(source->y), std::max(1, startZ));
}

bool Bullet::hasHit(const Warrior& unit) const
{
    return std::ranges::any_of(hitList, [&unit](const Ref<Warrior>& hit) { return hit == &unit; });
}

WarriorList Bullet::getTargetList() const { return CommandFight::instance->getTeamList(aimTeam); }

// Aiming

void Bullet::resetBullet()
{
    life = std::max(0, ModelFight::BULLET_LIFE);
    // The origin is noted before aimAt(), which measures from fireX and moves an instant shot
    // straight onto its target.
    fireX = x;
    fireY = i32(y);
    fireZ = z;
    aimAt();
    showFireEffects();
    // This may recurse: a hit can bounce, retarget and come back here. Each hit uses up a burst,
    // so bang bounds the depth.
    checkHit();
    refreshPos(-1);
}

// Long shots hurry, and short lobs take their time.
int Bullet::speedOver(double distance) const
{
    int speed = baseSpeed;
    // Twice BULLET_SPEED_UP_DIS doubles the speed, so beyond that distance the flight time stays
    // about the same.
    if (distance > ModelFight::BULLET_SPEED_UP_DIS)
        speed = Tools::toInt(speed * distance / ModelFight::BULLET_SPEED_UP_DIS);
    const double pull = static_cast<double>(zAccSpeed) + ModelFight::BULLET_Z_ACC_SPEED;
    // With zAccSpeed 0 the second term is 1 and min() gives 1, so a shot without vertical
    // acceleration of its own is not slowed.
    if (distance < ModelFight::BULLET_SPEED_DOWN_DIS && pull != 0)
        speed = i32(
            speed * std::min(1.0, distance / ModelFight::BULLET_SPEED_DOWN_DIS + (1 - zAccSpeed / pull)));
    return speed;
}

void Bullet::aimAt()
{
    if (baseSpeed == kInstant)
        return setPos(target->line, target->x, target->y, target->focusZ());

    const double dx = static_cast<double>(target->x) - fireX;
    // At least 1, as the next line divides by it.
    const int speed = std::max(1, flat ? baseSpeed : speedOver(std::abs(dx)));
    const double seconds = std::abs(dx) / speed;
    const int dy = i32(target->y - y);
    if (flat) {
        // A flat shot covers a quarter of the depth. For dy 400 that is 100: over 0.5 seconds the
        // speed is 200, over 0.2 it would be 500 and is held to 300.
        const int quarter = dy / 4;
        zSpeed = 0;
        ySpeed = quarter == 0 ? 0
            : seconds == 0    ? i32(std::copysign(kFlatDepthSpeed, quarter))
                              : i32(std::clamp(quarter / seconds, -kFlatDepthSpeed, kFlatDepthSpeed));
    } else if (seconds == 0) {
        zSpeed = ySpeed = 0;
    } else {
        const double dz = static_cast<double>(target->focusZ()) - z;
        // Solves dz = v * t + a * t * t / 2 for v, where a is zAccSpeed * ACT_NUM because the
        // acceleration is added every tick. With dz 100, 2 seconds and a of -50, v is (100 + 100)
        // / 2 = 100.
        zSpeed = i32((dz - 0.5 * zAccSpeed * ModelFight::ACT_NUM * seconds * seconds) / seconds);
        ySpeed = i32(dy / seconds);
    }
    xSpeed = dx < 0 ? -speed : speed;
    // Takes the direction of flight whatever its sign was, so it speeds the bullet up on both
    // sides.
    xAccSpeed = i32(std::copysign(xAccSpeed, xSpeed));
    zSpeed = i32(zSpeed + xSpeed * zSpeedFloat);
    zSpeedFloat = 0;
}

bool Bullet::retarget(int distance)
{
    Warrior* const next
        = Find::getNearestWarrior(getTargetList(), *this, { .bound = distance, .checkZ = false });
    if (!next)
        return false;
    target = next;
    // The new leg renews life, origin and speeds and tests for a hit, so the bullet may already be
    // spent when this returns true.
    resetBullet();
    return true;
}

// Flight

void Bullet::checkAction()
{
    if (m_isSpent)
        return;
    const Ref<Bullet> self(this); // A hit may end the wave, which drops the list.
    move();
    checkHit();
    // fall() also gives true for a bullet that checkHit() has just spent; toBang() then does
    // nothing.
    if (fall())
        toBang();
}

void Bullet::move()
{
    const double ticks = ModelFight::ACT_NUM;
    xSpeed = i32(static_cast<double>(xSpeed) + xAccSpeed);
    x = i32(x + xSpeed / ticks);
    y += ySpeed / ticks;
    checkGuide();
}

void Bullet::checkGuide()
{
    if (guide == 0)
        return;
    // A target that can no longer be hit is exchanged for the nearest one within GUIDE_DIS, or the
    // bullet bursts.
    if (target->isInvincible(this) && !retarget(ModelFight::GUIDE_DIS))
        return toBang();
    const double distance = std::abs(static_cast<double>(target->x) - x);
    // The share of the gap closed in this tick. If guide * GUIDE_RATE is 30, a distance of 120
    // gives 0.25, and from 30 inward the bullet lands on the target.
    const double pull
        = distance == 0 ? 1 : std::min(1.0, std::max(0.0, guide * ModelFight::GUIDE_RATE / distance));
    z = i32(target->focusZ() * pull + z * (1 - pull));
    x = i32(target->x * pull + x * (1 - pull));
    y = target->y * pull + y * (1 - pull);
}

// True when it bursts.
bool Bullet::fall()
{
    z = i32(z + static_cast<double>(zSpeed) / ModelFight::ACT_NUM);
    zSpeed = i32(static_cast<double>(zSpeed) + zAccSpeed);
    if (z < 0) {
        z = 0;
        return true;
    }
    if (zSpeed != 0 && m_spr)
        m_spr->setAlpha(z / kFadeHeight);
    const double length = ModelFight::LINE_X;
    // A bullet outside the field counts as gone only while it flies further outward.
    const bool isGone = (x < -length && xSpeed < 0) || (x > 2 * length && xSpeed > 0);
    // life is counted down last, when nothing else has ended the leg. A life of 2 runs out in the
    // third tick.
    return m_isSpent || isGone || std::abs(static_cast<double>(fireX) - x) > rangeMax || life-- <= 0;
}

// Hits

Warrior* Bullet::findHit() const
{
    // Otherwise the shot is bound to its target and passes through others. An invincible target is
    // kOutOfReach and so is not hit.
    if (free || !target->asWarrior())
        return Find::getNearestWarrior(getTargetList(), *this, {});
    return target->checkDistance(*this) < 0 ? static_cast<Warrior*>(target.get()) : nullptr;
}

void Bullet::checkHit()
{
    // A bound shot that does not bounce can find the same target again, so its remaining bursts go
    // off in this call. hitList keeps them from hitting that unit directly twice.
    while (!m_isSpent && bang > 0) {
        const Ref<Warrior> unit = findHit();
        if (!unit)
            return;
        hitAoe(unit.get());
        if (m_isSpent || bang <= 0 || z <= 0)
            return clearTween();
        // Weakened after the hit, so the first one has full strength and the next leg starts with
        // less.
        if (fade != 0)
            bAttrs = bAttrs.clone(fade);
        if (bounce)
            return bounceOn();
    }
}

void Bullet::bounceOn()
{
    // Keeps just the last unit hit: after A and then B, A may be hit again but B may not. The list
    // cannot be empty here, as a unit has just been hit.
    if (bounce == kBounceBack)
        hitList.erase(hitList.begin(), hitList.end() - 1);
    if (!retarget(ModelFight::BOUNCE_DIS))
        clearTween();
}

void Bullet::hitAoe(Warrior* unit)
{
    if (m_isSpent || bang <= 0)
        return;
    showEffects("bang", unit);
    if (unit && !hasHit(*unit)) {
        hitList.push_back(unit); // Also if it dodges.
        hitTarget(*unit, bAttrs, 0);
    }
    --bang;
    // Tested again because the hit above may have ended the wave and cleared this bullet.
    if (aoe == 0 || m_isSpent)
        return;
    const BulletAttributes weaker = bAttrs.clone(fade);
    int count = 0;
    // Area hits show their effects one after another, at 0.05, 0.1 and 0.15 seconds and so on.
    for (const auto& other : Find::getAOEList(getTargetList(), *this))
        hitTarget(*other, weaker, ++count * kAreaEffectInterval);
}

void Bullet::hitTarget(Warrior& unit, const BulletAttributes& record, double effectDelay)
{
    // A hit that addHit() turns down shows no effect.
    if (unit.addHit(record, delay))
        showEffects("h", &unit, effectDelay);
}

// The end

void Bullet::toBang()
{
    if (!m_isSpent && hitList.empty())
        showEffects("bang", nullptr);
    // Without a unit this burst reaches only those in the area, if the bullet has one.
    hitAoe(nullptr);
    clearTween();
}

void Bullet::clearTween(double time)
{
    if (m_isSpent)
        return;
    // Set before anything is taken down, so a repeated call returns above and clear() is scheduled
    // once.
    m_isSpent = true;
    hitList.clear();
    removeLooks();
    // The call keeps it alive: one that is spent at once stands in no list, and may yet show a beam.
    delayedCall(time, [self = Ref(this)] { self->clear(); });
}

void Bullet::clear()
{
    // removeBullet() may drop the last other reference while this method still runs.
    const Ref<Bullet> self(this);
    m_isSpent = m_isCleared = true;
    hitList.clear();
    if (CommandFight::instance)
        CommandFight::instance->removeBullet(*this);
    removeLooks();
    BaseUnit::clear();
}
