#pragma once

#include "platform/value/Object.h"

#include <vector>

class ActionManager;
class CommandFight;
class MultiAction;

// Something that takes a number of frames, in a tree of such things.
class ActionBase : public Object {
public:
    virtual void update(int /*interval*/) { }
    virtual void start();
    virtual bool isFinish() const { return _isFinish; }
    virtual void cannel();
    virtual ActionBase& currAction() { return *this; } // Nothing asks for it.
    virtual ActionManager* rootAction() { return _rootAction; }
    virtual CommandFight* commandFight(); // Null outside a tree.
    virtual void destroy();

protected:
    ActionManager* _rootAction = nullptr;
    MultiAction* _parentAction = nullptr;
    bool _isFinish = false;
    bool _cannelFlag = false;

    friend class MultiAction;
};

// Runs its children one after another, and drops each when it is finished.
class MultiAction : public ActionBase {
public:
    void update(int interval) override;
    void start() override;
    void cannel() override;
    void destroy() override;

    void addAction(const Ref<ActionBase>& action);
    void addActionAt(const Ref<ActionBase>& action, size_t index);
    void removeActionAt(size_t index); // Cancels and destroys it.
    void removeAction(const ActionBase& action);
    void removeAllAction();
    const std::vector<Ref<ActionBase>>& actions() const { return _actions; }

private:
    std::vector<Ref<ActionBase>> _actions;
};

// The root of a tree.
class ActionManager final : public MultiAction {
public:
    CommandFight* fight = nullptr; // Owns the tree.

    CommandFight* commandFight() override { return fight; }
    ActionManager* rootAction() override { return this; }
    void update(int interval) override;
    void destroy() override;
    // Nothing calls these.
    void pause() { _isPause = true; }
    void resume() { _isPause = false; }

private:
    bool _isPause = false;
};
