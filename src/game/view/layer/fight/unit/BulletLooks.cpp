/*
 * Draws what a projectile shows: effects at launch and impact, and the body, particles and path
 * that accompany its flight. The flight looks are built once, when bulletSpr is first called, and
 * refreshPos then moves them after the projectile's logical position. A flash is drawn whole at
 * the start, a laser is stretched at each refresh, and a trail drops pieces at intervals.
 * removeLooks takes the flight looks down, while launch and impact effects run on their own.
 */
#include "game/view/layer/fight/unit/Bullet.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/FightNumbers.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "platform/particle/Particles.h"

#include <numbers>
#include <numeric>

// The effect record of a projectile: "b" its body, "p" its path, "ps" its particles, and three series of
// effects that go "fire", "fire1", "fire2" and on: "fire" at the launch, "bang" at each burst, "h" on whom it
// hits.
namespace {

constexpr int kShortestFlash = 10; // Pixels.
constexpr double kPathFadeTime = 0.3;
constexpr double kTrailInterval = 0.1;

// The walk ends at the first number without a record, so a gap hides whatever follows it. Each
// effect is passed as a copy, which the callback may write to.
template <class Show> void forEachOfSeries(const Value& attrs, std::string_view series, Show show)
{
    Value effect = attrs[series];
    for (int number = 1; effect.isRecord(); effect = attrs[String(series) + std::to_string(number++)])
        show(effect.copyValues());
}

// Flips the flag instead of setting it, because the record may already ask for a mirrored effect.
void toggle(const Value& attrs, const char* flag) { attrs.set(flag, attrs[flag] ? 0 : 1); }

void setDefault(const Value& attrs, const char* key, const Value& value)
{
    // Only a missing key is filled; an explicit 0 stays.
    if (attrs[key].isNone())
        attrs.set(key, value);
}

// Null once the line has been taken down.
PanelFight* screenWith(int line)
{
    PanelFight* const screen = PanelFight::instance;
    return screen && screen->hasLine(line) ? screen : nullptr;
}

}

void Bullet::signEffect(const Value& attrs) const
{
    if (EffectManager::needResId(attrs["id"].toText()))
        attrs.set("rid", source->res());
}

// Effects

void Bullet::showFireEffects() const
{
    forEachOfSeries(effectAttrs, "fire", [this](const Value& attrs) {
        const bool isMirrored = team == 2;
        // For team 2 the sideways offset changes sign along with the picture: 30 to the right
        // becomes 30 to the left.
        attrs.set("x", ModelFight::getPixelX(fireX) + attrs["x"].toNumber(0) * (isMirrored ? -1 : 1));
        attrs.set("y", ModelFight::getPixelY(fireY, fireZ) + attrs["y"].toNumber(0));
        if (isMirrored)
            attrs.set("fx", 1);
        signEffect(attrs);
        showInLine(line, attrs, depth());
    });
}

void Bullet::showEffects(std::string_view series, const Warrior* unit, double effectDelay) const
{
    forEachOfSeries(effectAttrs, series, [&](const Value& attrs) {
        const double atDepth = placeImpact(attrs, unit);
        signEffect(attrs);
        const int atLine = unit ? unit->line : line;
        // The delayed call captures line, record and depth by value, not the projectile or the
        // unit, since either may be gone by then. The place is therefore the one at the time of
        // the hit.
        PanelFight::delayCall([atLine, attrs, atDepth] { showInLine(atLine, attrs, atDepth); }, effectDelay);
    });
}

// Writes place, mirroring and rotation into attrs, and returns the depth at which to draw.
double Bullet::placeImpact(const Value& attrs, const Warrior* unit) const
{
    const bool isInstant = baseSpeed == kInstant;
    int atX = x, atY = i32(y);
    if (unit) {
        // A flying projectile bursts halfway between itself and the unit: 140 and 100 give 120. An
        // instant one bursts at the unit.
        atX = isInstant ? unit->x : std::midpoint(unit->x, x);
        atY = i32(isInstant ? unit->y : (unit->y + y) / 2);
    }
    atY = i32(atY * attrs["ratey"].toNumber(1));
    const double align = attrs["align"].toNumber(0.5);
    // An align below -1 takes the projectile's own height. Above -1 it is a fraction of the unit's
    // height, so 0.5 on a unit 100 tall adds 50 to its z. Exactly -1, or no unit, means the
    // ground.
    const int atHeight = align < -1 ? z : align > -1 && unit ? i32(unit->z + unit->height * align) : 0;

    // A flying hit on a unit goes by the direction of flight; otherwise the launch point is
    // compared with the present x.
    const bool isMirrored = unit && !isInstant ? xSpeed < 0 : fireX > x;
    if (isMirrored) {
        attrs.set("x", -attrs["x"].toNumber(0));
        // Without "r" the effect is rotated along the flight below, and a turn to the left would
        // leave it upside down, so it is flipped vertically. With "r" it is not rotated and needs
        // a horizontal flip.
        toggle(attrs, attrs["r"] ? "fx" : "fy");
    }
    placeEffect(attrs, atX, atY, atHeight);
    if (!attrs["r"]) {
        const auto from = [](double to, int start) { return to - start; };
        // An instant hit takes its angle from the line between launch and impact, the others from
        // their speed.
        attrs.set("rota",
            isInstant
                ? ModelFight::getPixelRotation(from(atX, fireX), from(atY, fireY), from(atHeight, fireZ))
                : ModelFight::getPixelRotation(xSpeed, ySpeed, zSpeed));
    }
    return ModelFight::getDepth(atX, atY, atHeight);
}

// Its own looks

Container& Bullet::bulletSpr()
{
    if (m_spr)
        return *m_spr;
    // The container is stored before anything is added, as addBody uses it as the parent. If the
    // line is gone it stays empty, and later calls return it without trying again.
    m_spr = make<Container>();
    m_spr->setTouchable(false);
    if (!screenWith(line) || m_isCleared)
        return *m_spr;
    if (const Value particles = effectAttrs["ps"]; particles.isRecord())
        addParticlePath(particles);
    if (const Value path = effectAttrs["p"]; path.isRecord())
        addPath(path);
    // A projectile already spent gets no body, though its particles and path are still added.
    if (const Value body = effectAttrs["b"]; body.isRecord() && !m_isSpent)
        addBody(body);
    return *m_spr;
}

void Bullet::putOnLayer(const Value& attrs) const
{
    // Uses the screen without a test; bulletSpr has checked it with screenWith before adding any
    // looks.
    attrs.set("par", &PanelFight::instance->getLineBullet(line, attrs["behind"].toBool()));
    attrs.set("isg", 0);
    signEffect(attrs);
}

void Bullet::addParticlePath(const Value& attrs)
{
    putOnLayer(attrs);
    attrs.set("ex", ModelFight::getPixelX(x));
    attrs.set("ey", ModelFight::getPixelY(y, z));
    pathParticleSprite = EffectManager::instance().addEffectOne(attrs);
}

void Bullet::addPath(const Value& attrs)
{
    putOnLayer(attrs);
    setDefault(attrs, "i", 1);
    m_pathAttrs = attrs;
    switch (pathKind()) {
    case PATH_FLASH:
        addFlash();
        break;
    case PATH_RETURN:
        break;
    case PATH_LASER:
        // Only prepares the beam, with no length at the launch point; refreshLaser creates and
        // stretches it.
        attrs.set("loop", -1);
        attrs.set("x", ModelFight::getPixelX(fireX));
        attrs.set("y", ModelFight::getPixelY(fireY, fireZ));
        attrs.set("scx", 0);
        break;
    default:
        // Starting with a full interval keeps the first piece from dropping right at the launch.
        resetPathCd();
    }
}

void Bullet::addFlash()
{
    const double dx = static_cast<double>(target->x) - fireX, dy = target->y - fireY;
    const double dz = static_cast<double>(target->focusZ()) - fireZ;
    const int length = ModelFight::getPixelDis(dx, dy, dz);
    // At or below this length no flash is drawn.
    if (length <= kShortestFlash)
        return;
    m_pathAttrs.set("x", ModelFight::getPixelX(target->x));
    m_pathAttrs.set("y", ModelFight::getPixelY(target->y, target->focusZ()));
    m_pathAttrs.set("rota", ModelFight::getPixelRotation(dx, dy, dz));
    // Scales the picture to the distance: a length equal to FLASH_WIDTH gives 1.
    m_pathAttrs.set("scx", length / FLASH_WIDTH);
    addPathPiece(m_pathAttrs);
}

void Bullet::addPathPiece(const Value& attrs)
{
    // Null results are left out, so the loops over pathList can dereference each entry.
    if (Ref<Node> piece = EffectManager::instance().addEffectOne(attrs))
        pathList.push_back(std::move(piece));
}

void Bullet::addBody(const Value& attrs)
{
    rotaType = attrs["r"].toNumber(0);
    attrs.set("loop", -1);
    attrs.set("par", m_spr);
    attrs.set("isg", 0);
    // A body that turns with its flight is flipped vertically when heading left, any other
    // horizontally.
    if (target->x < x)
        attrs.set(rotaType == 0 ? "fy" : "fx", 1);
    setDefault(attrs, "ap", Value::record({ { "sc", 0.2 }, { "t", 0.2 } }));
    signEffect(attrs);
    bulletDo = EffectManager::instance().addEffectOne(attrs);
}

// Following its flight

void Bullet::refreshPos(double time)
{
    if (m_isCleared || effectAttrs.isNone())
        return;
    const double toX = ModelFight::getPixelX(x), toY = ModelFight::getPixelY(y, z);
    Container& sprite = bulletSpr();
    // A negative time means a jump: running tweens are removed first, so they cannot pull the
    // sprite back, and the move then takes no time.
    if (time < 0)
        PanelFight::scheduler().removeTarget(sprite);
    time = std::max(0.0, time);
    PanelFight::addTween(sprite, time, { { "x", toX }, { "y", toY } });
    if (const auto particles = refCast<Particles>(pathParticleSprite))
        PanelFight::addTween(*particles, time, { { "emitterX", toX }, { "emitterY", toY } });
    refreshRotation();
    if (m_pathAttrs.isNone() || m_isSpent)
        return;
    if (const int kind = pathKind(); kind == PATH_LASER)
        refreshLaser(time);
    else if (kind != PATH_FLASH && kind != PATH_RETURN)
        refreshTrail();
}

void Bullet::refreshRotation()
{
    // Type 0 points along the flight. From 1 on it is a spin in degrees per refresh, so 90 adds a
    // quarter turn each time. Other values leave the rotation alone.
    if (rotaType == 0)
        m_spr->setRotation(ModelFight::getPixelRotation(xSpeed, ySpeed, zSpeed));
    else if (rotaType >= 1)
        m_spr->setRotation(m_spr->rotation() + rotaType * std::numbers::pi / 180);
}

void Bullet::refreshLaser(double time)
{
    if (pathList.empty()) {
        addPathPiece(m_pathAttrs);
        // If no beam could be made, emptying the attributes stops refreshPos from trying again at
        // each refresh.
        if (pathList.empty())
            m_pathAttrs = {};
        return;
    }
    Node& beam = *pathList.front();
    const double dx = static_cast<double>(x) - fireX, dy = y - fireY, dz = static_cast<double>(z) - fireZ;
    const double angle = ModelFight::getPixelRotation(dx, dy, dz);
    // Angles are in radians. A tween from 3.1 to -3.1 would sweep almost a full turn, so a large
    // difference is set at once and only small ones are tweened.
    if (std::abs(angle - beam.rotation()) > 1)
        beam.setRotation(angle);
    PanelFight::addTween(beam, time,
        { { "scaleX", ModelFight::getPixelDis(dx, dy, dz) / LASER_WIDTH }, { "rotation", angle } });
}

void Bullet::refreshTrail()
{
    // With an interval of 100 ms and a step of 50, two refreshes count down and the third drops a
    // piece.
    if (pathCd > 0)
        return cooldownPath();
    const Value piece = m_pathAttrs.copyValues();
    // Takes the place where the sprite is drawn now, not the goal of its tween, so the piece
    // appears behind the moving body.
    piece.set("x1", m_spr->x());
    piece.set("y1", m_spr->y());
    if (const PanelFight* const screen = screenWith(line))
        addPathPiece(screen->getLineEffectObj(line, piece, depth()));
    resetPathCd();
}

void Bullet::resetPathCd() { pathCd = i32(m_pathAttrs["nt"].toNumber(kTrailInterval) * 1000); }

void Bullet::cooldownPath() { pathCd -= ModelFight::ACT_MS; }

// Stopping and going

void Bullet::perform(NodeAction action)
{
    Tools::tryFunction(bulletDo.get(), action);
    Tools::tryFunction(pathParticleSprite.get(), action);
    for (const auto& piece : pathList)
        Tools::tryFunction(piece.get(), action);
}

void Bullet::stop() { perform(NodeAction::Stop); }
void Bullet::play() { perform(NodeAction::Play); }

// The pieces of a trail end by themselves.
void Bullet::removePath()
{
    // Flashes and lasers would otherwise stay, so they are squeezed flat, faded out and cleared at
    // the end of the tween.
    if (const int kind = pathKind(); kind == PATH_FLASH || kind == PATH_LASER) {
        for (const auto& beam : pathList)
            Tween::to(*beam, kPathFadeTime, { { "scaleY", 0 }, { "alpha", 0 } },
                { .onComplete = [beam = beam.get()] { Tools::clearEffect(beam); } });
    }
    pathList.clear();
    // With the attributes empty, refreshPos adds no more to the path.
    m_pathAttrs = {};
}

void Bullet::removeLooks()
{
    // The member is already null when the effect is cleared, so a repeated call does not clear the
    // same effect twice.
    Tools::clearEffect(std::exchange(bulletDo, nullptr).get());
    Tools::clearEffect(std::exchange(pathParticleSprite, nullptr).get());
    removePath();
}
