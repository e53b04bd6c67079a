#pragma once

#include "game/base/CommandBase.h"

class Animatable;

// Keeps the relic screen in step with its pop-ups, and celebrates a new level.
class CommandHorcrux final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;

private:
    void levelGained(const Value&);
    void celebrationEnded();
    void cancelCelebration();

    Ref<Animatable> m_emblemChange, m_end;
};
