/*
 * Drives the changing looks of a battle unit: hit shake, dodge, buff tints, drop markers, boss
 * halo, and the particles of artifacts and trails. showOthers starts the particles and subscribes
 * onFrame, after which refreshOthers advances the phase and updates bar, arrow, pulse and emitters
 * until the unit or its buff table is gone. Shake and dodge tween the same skeleton, and
 * refreshBlendMode brings its pose and tint back to rest. The emitters and the trail are held by
 * the warrior, not the sprite, so showGod and showTrail replace the old ones there.
 */
#include "game/view/layer/fight/view/WarriorSprite.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "game/view/layer/fight/view/ProgressBar.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "platform/app/Random.h"

namespace {

constexpr double kShakeSeconds = 0.1, kShakeReach = 10, kShakeTurn = -0.05;
constexpr double kDodgeSeconds = 0.1, kDodgeReach = 30, kDodgeAlpha = 0.3;
constexpr double kIdleArrowAlpha = 0.7, kIdleRingAlpha = 0.3;
constexpr double kFirstPhase = 50, kPhaseStep = 0.3;
constexpr double kEmitterSeconds = 0.1, kJitter = 6;
constexpr int kTrailIndex = 100;

String tint(double red, double green, double blue) { return Tools::getBlendMode({}, red, green, blue); }

// The first buff that matches wins, in the order frozen, rage, slow, poison. Rage gives no tint,
// so an enraged and poisoned unit looks normal here; pulse may add colours of its own.
String tintOf(const Warrior& unit)
{
    if (unit.hasBuff(Buff::FROZEN))
        return tint(0.7, 1.4, 1.6);
    if (unit.hasBuff(Buff::RAGE))
        return "normal";
    if (unit.hasBuff(Buff::SLOW))
        return tint(1, 1.5, 2);
    return unit.hasBuff(Buff::POISON) ? tint(0.8, 1.3, 0.9) : "normal";
}

void showMarker(Node* marker, const String& blend, double alpha, const char* animation)
{
    if (!marker)
        return;
    marker->setVisible(true);
    marker->setAlpha(alpha);
    if (const auto skeleton = dynamic_cast<SkeletonSprite*>(marker))
        skeleton->playAnimation(animation);
    marker->setBlend(blend);
}

// A bar is wider than what the camera frames of its unit. It gives way to the edge of the screen by up to
// half its length, and beyond that leaves with its unit.
void keepOnScreen(WarriorBar& bar)
{
    if (!bar.hpBar || !bar.stage() || !PanelFight::instance)
        return;
    const Node* const screen = PanelFight::instance->dragSpr.get();
    const double zoom = bar.parent()->matrixTo(screen).a;
    const Rect shown = bar.hpBar->bounds(screen);
    // Taking off the bar's present shift gives its place as if unmoved; without this each frame
    // would correct the last correction.
    const double left = shown.x - bar.x() * zoom, right = left + shown.width;
    // A bar 100 wide with left at -30 gives a way of 30, under the limit of 50, and at zoom 2 x
    // becomes 15. A mirrored unit has a negative zoom, which turns the sign of x as well. A zoom
    // of 0 gives no finite x, and the bar stays where it is.
    const double way = std::max(0.0, -left) - std::max(0.0, right - ModelFight::SCREEN_WIDTH);
    if (const double x = std::max(-shown.width / 2, std::min(way, shown.width / 2)) / zoom; std::isfinite(x))
        bar.setX(x);
}

// Null, and nothing is shown, when the record describes anything else.
Ref<ParticleSprite> addParticles(const Value& record, Container& layer)
{
    if (!record["xml"])
        return nullptr;
    record.set("par", &layer);
    return refCast<ParticleSprite>(EffectManager::instance().addEffectOne(record));
}

}

// Hits and tints

void WarriorSprite::injured(double power)
{
    if (!armature || PanelFight::scheduler().hasTarget(*armature))
        return;
    PanelFight::addTween(*armature, kShakeSeconds,
        { { "pivotX", kShakeReach * power }, { "pivotY", -kShakeReach * power }, { "rotation", kShakeTurn } },
        { .easing = "easeOutIn",
            .repeatCount = 2,
            .reverses = true,
            .onRepeat = { this, &WarriorSprite::blink },
            .onComplete = { this, &WarriorSprite::refreshBlendMode } });
}

// Flips between plain and flashing, so a unit already tinted by a buff goes to normal instead.
void WarriorSprite::blink()
{
    if (!armature)
        return;
    const Blend& now = armature->blendState();
    const bool isTinted = now.red != 1 || now.green != 1 || now.blue != 1;
    setBlendMode(isTinted ? "normal" : tint(3, 2, 2));
}

// The jump aside and the paling happen at once; the tween is only the way back. The check is the
// same as in injured, so a shake or dodge under way isn't interrupted by the other.
void WarriorSprite::miss()
{
    if (!armature || PanelFight::scheduler().hasTarget(*armature))
        return;
    armature->setAlpha(kDodgeAlpha);
    armature->setPivotX(kDodgeReach);
    PanelFight::addTween(*armature, kDodgeSeconds, { { "alpha", 1 }, { "pivotX", 0 } });
}

void WarriorSprite::refreshBlendMode()
{
    if (!armature)
        return;
    if (!PanelFight::isPlay) {
        stop();
        return;
    }
    armature->setAlpha(1);
    setBlendMode(warrior ? tintOf(*warrior.get()) : "normal");
    armature->setPivot(0, 0);
    armature->setRotation(0);
    armature->setSkewX(0);
    armature->setSkewY(0);
    // A tween still running would move the pivot and alpha away from rest again.
    PanelFight::scheduler().removeTarget(*armature);
}

void WarriorSprite::setBlendMode(const String& blend)
{
    if (armature && !armature->filter())
        armature->setBlend(blend);
}

// Standing still, in the dark

void WarriorSprite::play()
{
    const String before = armature ? armature->blend() : String();
    SkeletonSprite::play();
    if (armature && warrior && armature->blend() != before) // The dark has taken the tint of its buffs.
        setBlendMode(tintOf(*warrior.get()));
    performInHolders(NodeAction::Play);
}

void WarriorSprite::stop()
{
    SkeletonSprite::stop();
    performInHolders(NodeAction::Stop);
}

void WarriorSprite::performInHolders(NodeAction action)
{
    for (const Ref<Container>& holder : { haloSpr, fgSpr, bgSpr })
        if (holder && holder->childCount() > 0)
            Tools::tryFunction(holder.get(), action);
}

// Where a dragged hero may be dropped

void WarriorSprite::refreshDragTarget(bool isShow)
{
    if (!isShow) {
        clearDragTarget();
        return;
    }
    PanelFight* const screen = PanelFight::instance;
    if (!haloSpr || !warrior || !screen)
        return;
    if (!dragArrowSpr)
        addDragTarget();
    if (screen->fightDrag->aimWarrior != warrior.get()) {
        showMarker(dragArrow.get(), FightDrag::getDragBlendMode(), kIdleArrowAlpha, STAND);
        showMarker(dragRing.get(), FightDrag::getDragBlendMode(), kIdleRingAlpha, STAND);
        return;
    }
    const String bright = Tools::mixedBlendMode(FightDrag::getDragBlendMode(), 1, 0.5, 0.5, 0.5);
    showMarker(dragArrow.get(), bright, 1, MOVE);
    showMarker(dragRing.get(), bright, 1, MOVE);
    play();
    screen->uiSpr->setFirst(*dragArrowSpr);
}

void WarriorSprite::addDragTarget()
{
    dragArrowSpr = make<Container>();
    dragArrowSpr->setTouchable(false);
    PanelFight::instance->uiSpr->addChild(dragArrowSpr);
    placeDragArrow();
    dragArrow = addFightEffect("fight_drag_arrow", *dragArrowSpr);
    dragRing = addFightEffect("fight_drag_ring", *haloSpr);
    if (dragRing) {
        dragRing->setScaleX(1);
        // Undoes the squash of the holder: 0.55 times 1 / 0.55 is 1, so the ring keeps its own
        // height.
        dragRing->setScaleY(1 / kHaloSquash);
    }
}

void WarriorSprite::placeDragArrow()
{
    if (!dragArrowSpr || !warriorBar)
        return;
    const Point place = warriorBar->toGlobal({ warriorBar->pivotX(), 0 });
    dragArrowSpr->setPosition(place.x, place.y);
}

void WarriorSprite::clearDragTarget()
{
    dragArrow = nullptr;
    discard(dragArrowSpr);
    discard(dragRing);
}

// Bosses and artifacts

void WarriorSprite::setBoss()
{
    if (!warrior || !haloSpr)
        return;
    scale = warrior->bossScale();
    discard(haloBoss);
    haloBoss = addFightEffect(warrior->bossAttrs["e"].toText(), *haloSpr);
}

// Collects the joints god1, god2 and so on up to the first number missing, so a gap ends the
// search. If none is found, the former list stays.
void WarriorSprite::setGod()
{
    if (!ModelFight::SHOW_GOD) {
        godBoneList.clear();
        return;
    }
    if (!armature || !warrior || warrior->god == 0)
        return;
    std::vector<SkeletonJoint> bones;
    while (const SkeletonJoint bone = armature->joint("god" + std::to_string(bones.size() + 1)))
        bones.push_back(bone);
    if (!bones.empty())
        godBoneList = std::move(bones);
}

void WarriorSprite::showGod()
{
    if (!warrior)
        return;
    for (const Ref<ParticleSprite>& old : std::exchange(warrior->godPsList, {}))
        old->clear();
    setGod(); // The player may have changed his mind while it was away.
    const PanelFight* const screen = PanelFight::instance;
    if (godBoneList.empty() || !screen || !screen->hasLine(warrior->line))
        return;
    const int bones = static_cast<int>(godBoneList.size());
    for (int i = 0; i < bones; ++i) {
        const Value record = EffectManager::instance().getAttrs("god" + std::to_string(warrior->god));
        const Ref<ParticleSprite> emitter = addParticles(record, screen->getLineWarrior(warrior->line));
        if (!emitter)
            break;
        // The particles are split with one share left out: 90 for 2 bones makes 30 each. When the
        // division gives 0, the emitter still gets 1.
        emitter->settings.maxParticles = std::max(1, emitter->num / (bones + 1));
        warrior->godPsList.push_back(emitter);
    }
    moveGodParticles(0);
}

void WarriorSprite::showTrail()
{
    const PanelFight* const screen = PanelFight::instance;
    const Value record = EffectManager::instance().getAttrs(warrior->bossAttrs["path"].toText());
    if (!record.isRecord() || !screen || !screen->hasLine(warrior->line))
        return;
    discard(warrior->pathPs);
    record.set("sc", record["sc"].toNumber(1) * scale);
    BaseSprite& layer = screen->getLineBullet(warrior->line, true);
    if ((warrior->pathPs = addParticles(record, layer)))
        layer.setChildIndex(*warrior->pathPs, kTrailIndex);
}

void WarriorSprite::showOthers()
{
    if (!warrior)
        return;
    showGod();
    showTrail();
    temp = kFirstPhase;
    refreshOthers();
    on("frame", this, &WarriorSprite::onFrame);
}

// Each frame

void WarriorSprite::onFrame(Event& event) { refreshOthers(&event); }

void WarriorSprite::refreshOthers(Event* event)
{
    if (!warrior || !warrior->hasBuffTable()) {
        off("frame", this, &WarriorSprite::onFrame);
        return;
    }
    // While rageWarrior is another unit, this one holds its phase, bar and emitters still.
    const CommandFight* const fight = CommandFight::instance;
    if (fight && fight->rageWarrior && fight->rageWarrior != warrior.get())
        return;
    // The phase feeds a sine, so one pulse lasts 2 pi / 0.3, about 21 frames.
    temp += kPhaseStep;
    if (warriorBar)
        keepOnScreen(*warriorBar);
    // Follows keepOnScreen, since the arrow takes its place from the bar.
    placeDragArrow();
    pulse();
    moveGodParticles(event ? kEmitterSeconds : 0);
    if (const Ref<ParticleSprite>& trail = warrior->pathPs) {
        trail->setEmitterX(x());
        trail->setEmitterY(y());
    }
}

// A frozen unit keeps its tint. The wave runs from -1 to 1, so for a ready ultimate red and green
// go from 0.9 to 2.1 while blue falls from 1.1 to 0.9. Rage shows only when the ultimate isn't
// ready.
void WarriorSprite::pulse()
{
    if (warrior->hasBuff(Buff::FROZEN))
        return;
    const double wave = std::sin(temp);
    if (warrior->mpWarnType == Warrior::kUltimateReady)
        setBlendMode(tint(1.5 + 0.6 * wave, 1.5 + 0.6 * wave, 1 - 0.1 * wave));
    else if (warrior->team == 2 && warrior->hasBuff(Buff::RAGE)
        && CommandFight::autoMode < CommandFight::kWatched)
        setBlendMode(tint(8.5 + 8 * wave, 1.1 + 0.3 * wave, 1 - 0.1 * wave));
}

void WarriorSprite::moveGodParticles(double seconds)
{
    // Tweens would pile up while the battle stands.
    if (!main || (seconds > 0 && PanelFight::fps() == 0))
        return;
    for (size_t i = 0; i < std::min(godBoneList.size(), warrior->godPsList.size()); ++i) {
        ParticleSprite& emitter = *warrior->godPsList[i];
        const Point spot = getRandom(godBoneList[i]);
        // getScaleX keeps the sign that scaleX() drops, so the spots are mirrored with the figure:
        // x 300, spot 20, scale -1 and inner scale 0.5 give 290.
        PanelFight::addTween(emitter, seconds,
            { { "emitterX", x() + spot.x * getScaleX() * main->scaleX() },
                { "emitterY", y() + spot.y * scaleY() * main->scaleY() } });
        emitter.setAlpha(alpha());
    }
}

// Picks a spot near the joint, up to 6 units times the joint's scale each way along its own axes,
// then turned by its skews. Without skew, along is added to x and across to y.
Point WarriorSprite::getRandom(const SkeletonJoint& bone)
{
    const double along = (2 * randomUnit() - 1) * kJitter * bone.scaleX();
    const double across = (2 * randomUnit() - 1) * kJitter * bone.scaleY();
    return { bone.x() - std::sin(bone.skewX()) * across + std::cos(bone.skewY()) * along,
        bone.y() + std::sin(bone.skewY()) * along + std::cos(bone.skewX()) * across };
}
