/*
 * Runs queued steps one after another, comparing the count of completed steps with the queue's
 * index, and keeps their timers on the fight's scheduler so that cancelling removes them.
 */
#include "game/view/layer/fight/extend/fightActions/CutScene.h"

#include "game/view/layer/fight/PanelFight.h"

void CutScene::start()
{
    ActionBase::start();
    _index = 0;
    _funs->reset();
}

void CutScene::update(int)
{
    if (_isFinish)
        return;
    _funs->update();
    _isFinish = _funs->isFinish();
}

void CutScene::cannel()
{
    _funs->reset();
    PanelFight::scheduler().removeTarget(*this);
    ActionBase::cannel();
}

void CutScene::addStep(std::function<void()> step)
{
    _funs->queue([this, step = std::move(step)] {
        step();
        // While index() is 0, one completeStep() gives 1 > 0 and the step reports itself done.
        return _index > _funs->index();
    });
}

void CutScene::later(double seconds, std::function<void()> call)
{
    delayedCall(seconds, { this, std::move(call) }, { .owner = this, .scheduler = &PanelFight::scheduler() });
}
