/*
 * Decides which skeleton animation a unit's sprite shows and when it gives way to another.
 * playMovement lets a new animation in only if it outranks the current one in MOVEMENT_PRIORITY,
 * while doMovement starts one regardless of rank and stopMovement falls back to STAND.
 * armMovementHandler reacts to animation events and leads a two-part animation from its '0' half
 * to its '1' half. They share the armature and read the current state from its action name.
 */
#include "game/view/layer/fight/view/WarriorSprite.h"

#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "platform/skeleton/SkeletonClock.h"

const WarriorSprite::Movements WarriorSprite::MOVEMENT_PRIORITY { DEAD, A11, A10, A41, A40, A31, A30, A21,
    A20, A01, A00, RUN, MOVE, INJURED, CHEER1, CHEER0, STAND };
const WarriorSprite::Movements WarriorSprite::MOVEMENT_FINAL { DEAD };
const WarriorSprite::Movements WarriorSprite::MOVEMENT_MOVE { RUN, MOVE };
const WarriorSprite::Movements WarriorSprite::MOVEMENT_SHOW { CHEER0, A00, A10, A20, A30, RUN, MOVE };
const WarriorSprite::Movements WarriorSprite::MOVEMENT_NPC { CHEER0, A00, A10, A20, A30 };
const WarriorSprite::Movements WarriorSprite::MOVEMENT_DRAGON { A10 };
const WarriorSprite::Movements WarriorSprite::MOVEMENT_TEST { CHEER0, DEAD, A10, A40, A30, A20, A00, RUN,
    MOVE, INJURED, STAND };

namespace {

bool isAmong(const WarriorSprite::Movements& list, const String& name)
{
    return std::ranges::find(list, name) != list.end();
}

// The smaller wins. A name that is not listed beats all, and no animation loses to all.
int rankOf(const String& name)
{
    const auto& ranks = WarriorSprite::MOVEMENT_PRIORITY;
    const auto found = std::ranges::find(ranks, name);
    return found == ranks.end() && !name.empty() ? -1 : static_cast<int>(found - ranks.begin());
}

std::string_view stemOf(std::string_view name) { return name.substr(0, name.size() - 1); }

String secondHalfOf(const String& name) { return String(stemOf(name)) + '1'; }

}

void WarriorSprite::start()
{
    if (!armature)
        return;
    armature->start(STAND);
    clock().add(*armature);
}

void WarriorSprite::superStart() { SkeletonSprite::start(); }

void WarriorSprite::playAll()
{
    if (armature)
        armature->resume();
}

bool WarriorSprite::playMovement(const String& name)
{
    // Equal ranks are refused too, so an animation is not restarted by its own name. A10 has index
    // 2 and breaks into MOVE at 12, but INJURED at 13 cannot.
    if (!armature || rankOf(name) >= rankOf(armature->actionName()))
        return false;
    if (armature->start(name))
        return true;
    // If the start fails, a first half is replaced by its second half and a cheer at last by
    // STAND, while RUN and MOVE stand in for each other. Of these, only the second half counts as
    // success; the others still return false.
    if (name.ends_with('0')) {
        if (armature->start(secondHalfOf(name)))
            return true;
        if (name == CHEER0)
            armature->start(STAND);
    } else if (isAmong(MOVEMENT_MOVE, name)) {
        doMovement(name == RUN ? MOVE : RUN, true);
    }
    return false;
}

void WarriorSprite::doMovement(const String& name, bool noRepeat)
{
    if (armature && !(noRepeat && armature->actionName() == name))
        armature->start(name);
}

void WarriorSprite::stopMovement(const String& name)
{
    if (!armature)
        return;
    const String& current = armature->actionName();
    if (isAmong(MOVEMENT_FINAL, current))
        return;
    // An empty name stops whatever plays. Otherwise the names must match, where two halves count
    // as one, and so do RUN and MOVE. A late stop for an old action therefore leaves a newer one
    // alone.
    if (name.empty() || current.empty() || stemOf(current) == stemOf(name)
        || (isAmong(MOVEMENT_MOVE, current) && isAmong(MOVEMENT_MOVE, name)))
        armature->start(STAND);
}

void WarriorSprite::doInjured() { doMovement(INJURED); }

void WarriorSprite::refreshInjured()
{
    const CommandFight* const fight = CommandFight::instance;
    if (warrior
        && (warrior->z > 0 || warrior->hasBuff(Buff::STUN)
            || (fight && fight->rageWarrior == warrior.get()))) {
        // Goes through the ranks, so it does not cut into a blow or a move under way.
        playMovement(INJURED);
    } else {
        playAll();
        stopMovement();
    }
    refreshBlendMode();
}

void WarriorSprite::armMovementHandler(Event& event)
{
    const String name = event.data.toText();
    const bool isFighter = touchType == kBattleUnit && !isDragon();
    if (name.ends_with('0')) {
        if (!isFighter || !name.starts_with('a')) // A fighter's skill tells when its blow lands.
            doMovement(secondHalfOf(name));
    } else if (name == INJURED) {
        if (touchType == kViewerFigure)
            stopMovement();
        else
            refreshInjured();
    } else if (name.ends_with('1')) {
        if (isDragon())
            clearTween();
        else if (touchType == kViewerFigure && armature->isEndless())
            stopMovement();
    } else if (autoNext) {
        stopMovement();
    }
}
