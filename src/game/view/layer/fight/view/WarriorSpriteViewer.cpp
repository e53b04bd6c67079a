/*
 * Lets a unit's figure answer taps and change its animation on request. What a tap does hangs on
 * the shared WarriorViewer::choiceType: with one unit on show it plays a random action, with all
 * units it also flips the unit's ban in SingleLocalStore, and in other modes nothing happens.
 * randomAction and nextAction choose a name and leave the start to doMovement, so the ranks of
 * playMovement do not apply.
 */
#include "game/view/layer/fight/view/WarriorSprite.h"

#include "game/utils/Tools.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/layer/fight/view/WarriorViewer.h"
#include "game/view/layer/single/SingleLocalStore.h"
#include "platform/display/Quad.h"

namespace {

constexpr uint32_t kBanned = 0xFF0000, kAllowed = 0xFFFFFF;
constexpr double kPulse = 1.5, kPulseHold = 1.5, kPulseBack = 1; // A factor, and seconds.
constexpr int kFewAnimations = 2;

}

void WarriorSprite::onTouchEvent(Event& event)
{
    if (!warrior || !static_cast<TouchEvent&>(event).touch(*this, TouchPhase::Began))
        return;
    if (WarriorViewer::choiceType == WarriorViewer::kOneUnit && PanelFight::instance)
        PanelFight::instance->fightPop->viewer().showActionRandom();
    if (WarriorViewer::choiceType != WarriorViewer::kAllUnits)
        return;
    randomAction(MOVEMENT_TEST);
    SingleLocalStore::instance().autoWarriorBan(warrior->id());
    showBan();
    parent()->setChildIndex(*this, parent()->childCount() - 1);
    pulseBody();
}

void WarriorSprite::pulseBody()
{
    Tools::removeTweens(main.get());
    // The pulse of an earlier tap may still hold the body enlarged, so the normal scale is
    // restored before it is read as the tween's goal.
    setScale();
    const double usual = main->scaleX();
    setScale(kPulse);
    Tween::to(*main, kPulseBack, { { "scale", usual } }, { .delay = kPulseHold, .easing = "easeInOut" });
}

void WarriorSprite::checkBan() { showBan(); }

void WarriorSprite::showBan()
{
    if (touchQuad && warrior)
        touchQuad->setColor(SingleLocalStore::instance().checkWarriorBan(warrior->id()) ? kBanned : kAllowed);
}

void WarriorSprite::randomAction(const Movements& list)
{
    if (!armature || armature->actionCount() <= kFewAnimations)
        return;
    Movements choice = list;
    // Without the current action the choice is a visible change. The list may end up empty, and
    // then nothing starts.
    std::erase_if(choice,
        [this](const String& name) { return !armature->hasAction(name) || name == armature->actionName(); });
    if (!choice.empty())
        doMovement(choice[Tools::getRandom(0, static_cast<int>(choice.size()) - 1)]);
}

void WarriorSprite::nextAction(const Movements& list)
{
    if (!armature)
        return;
    const Movements names = list.empty() ? armature->actionNames() : list;
    if (names.empty())
        return;
    const auto current = std::ranges::find(names, armature->actionName());
    // Wraps around: after the last name, or from one that is not in the list, it goes on with the
    // first.
    doMovement(current == names.end() || current + 1 == names.end() ? names.front() : current[1]);
}
