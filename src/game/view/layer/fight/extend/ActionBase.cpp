/*
 * Runs a tree of actions in which a list updates only its front child, until that one finishes and
 * is dropped. Adding a child lends it plain pointers to its parent and root, and destroying takes
 * them back, so it reaches the battle only in between. Adding does not start a child; the caller
 * does that.
 */
#include "game/view/layer/fight/extend/ActionBase.h"

void ActionBase::start() { _isFinish = _cannelFlag = false; }

void ActionBase::cannel() { _isFinish = _cannelFlag = true; }

CommandFight* ActionBase::commandFight() { return _rootAction ? _rootAction->fight : nullptr; }

void ActionBase::destroy()
{
    _rootAction = nullptr;
    _parentAction = nullptr;
}

// A child's update may empty the list.
void MultiAction::update(int interval)
{
    while (!_actions.empty()) {
        // This reference keeps the child alive even if its own update removes it from the list.
        const Ref<ActionBase> action = _actions.front();
        action->update(interval);
        if (!action->isFinish())
            break;
        // Found by address, since the update may have shifted the list. The next child then runs
        // in the same call, with the same interval.
        removeAction(*action);
    }
    _isFinish = _actions.empty();
}

void MultiAction::start()
{
    ActionBase::start();
    // Walks a copy, so a child may change the list while it starts.
    for (const auto& action : std::vector(_actions))
        action->start();
}

void MultiAction::cannel()
{
    ActionBase::cannel();
    for (const auto& action : std::vector(_actions))
        action->cannel();
}

void MultiAction::destroy()
{
    ActionBase::destroy();
    removeAllAction();
}

void MultiAction::addAction(const Ref<ActionBase>& action) { addActionAt(action, _actions.size()); }

void MultiAction::addActionAt(const Ref<ActionBase>& action, size_t index)
{
    assert(index <= _actions.size());
    _actions.insert(_actions.begin() + static_cast<ptrdiff_t>(index), action);
    action->_rootAction = rootAction();
    action->_parentAction = this;
}

void MultiAction::removeActionAt(size_t index)
{
    assert(index < _actions.size());
    const Ref<ActionBase> action = _actions[index];
    _actions.erase(_actions.begin() + static_cast<ptrdiff_t>(index));
    action->cannel();
    action->destroy();
}

void MultiAction::removeAction(const ActionBase& action)
{
    if (const auto place = std::find(_actions.begin(), _actions.end(), &action); place != _actions.end())
        removeActionAt(place - _actions.begin());
}

void MultiAction::removeAllAction()
{
    while (!_actions.empty())
        removeActionAt(0);
}

void ActionManager::update(int interval)
{
    if (!_isPause)
        MultiAction::update(interval);
}

void ActionManager::destroy()
{
    MultiAction::destroy();
    fight = nullptr;
}
