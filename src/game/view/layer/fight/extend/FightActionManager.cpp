/*
 * Queues cut-scenes on one action list, which is emptied when a new fight begins.
 */
#include "game/view/layer/fight/extend/FightActionManager.h"

#include "game/view/layer/fight/extend/fightActions/BlowWarrior.h"
#include "game/view/layer/fight/extend/fightActions/BossEnter.h"

void FightActionManager::init(CommandFight& fight)
{
    _actionManager->fight = &fight;
    clear();
    _actionManager->addAction(make<BossEnter>());
    _actionManager->start();
}

void FightActionManager::addBlowAction()
{
    const auto blow = make<BlowWarrior>();
    _actionManager->addAction(blow);
    // Started alone, as starting the manager would start those still queued again.
    blow->start();
}
