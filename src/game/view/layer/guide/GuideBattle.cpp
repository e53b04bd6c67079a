/*
 * Finds units of the running battle for the tutorial and passes its pause, resume and exit on to
 * the battle's own classes. Unit lookups go through find, which gives null without a battle, so
 * bodyOf then returns no rectangle and animate does nothing.
 */
#include "game/view/layer/guide/GuideBattle.h"

#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/WarriorSprite.h"

namespace GuideBattle {

namespace {

Warrior* find(const String& id, int side)
{
    if (!isOn())
        return nullptr;
    return CommandFight::getWarrior(
        id, CommandFight::instance->getLineList(side, CommandFight::kAll, CommandFight::kLiving));
}

}

bool isOn() { return CommandFight::instance && CommandFight::instance->isFight; }

void pause() { PanelFight::stop(); }

void resume() { PanelFight::autoPlay(); }

void exit() { CommandFight::exit(); }

std::optional<Rect> bodyOf(const String& id, int side)
{
    Warrior* const unit = find(id, side);
    // The rectangle is brought up to date before it is read; if that fails, there is none.
    if (!unit || !unit->warriorSpr() || !unit->warriorSpr()->updateBodyRect())
        return {};
    return unit->warriorSpr()->bodyRect;
}

void animate(const String& id, int side)
{
    if (Warrior* const unit = find(id, side))
        unit->play();
}

}
