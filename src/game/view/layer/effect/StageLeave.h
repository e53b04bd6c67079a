#pragma once

#include "platform/display/Node.h"
#include "platform/display/Scheduler.h"

// An effect that is off the stage for 0.3 s ends; one that only changes its parent lives on.
class StageLeave {
public:
    // The effect holds this as a member.
    StageLeave(Node& effect, Callback<void()> onLeft, Callback<void()> onStayedAway);

    void watch(); // Until the effect leaves the stage.
    void begin(); // It has left: its listeners go, and the time runs.
    void cancel();

private:
    Node& m_effect;
    const Callback<void()> m_onStayedAway;
    const EventCallback m_left, m_cameBack;
    Ref<Animatable> m_wait;
};
