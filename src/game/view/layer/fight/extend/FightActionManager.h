#pragma once

#include "game/view/layer/fight/extend/ActionBase.h"

// The cut-scenes of a battle. They run beside its ticks, a step each frame.
class FightActionManager final : public Object {
public:
    void init(CommandFight& fight); // When a wave's fighting starts.
    void update(int interval) { _actionManager->update(interval); }
    void addBlowAction();
    void clear() { _actionManager->removeAllAction(); }
    ActionManager& actionManager() const { return *_actionManager; } // Nothing asks for it.

private:
    const Ref<ActionManager> _actionManager = make<ActionManager>();
};
