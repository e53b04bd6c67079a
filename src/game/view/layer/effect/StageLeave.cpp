/*
 * Tells a change of parent from a real leave. watch() waits for "removed"; begin() starts the
 * wait, and an "added" in that time stops it and watches again, while a wait that runs out calls
 * onStayedAway.
 */
#include "game/view/layer/effect/StageLeave.h"

#include "platform/display/Tween.h"

namespace {

constexpr double kGraceSeconds = 0.3;

}

StageLeave::StageLeave(Node& effect, Callback<void()> onLeft, Callback<void()> onStayedAway)
    : m_effect(effect)
    , m_onStayedAway(std::move(onStayedAway))
    , m_left([onLeft = std::move(onLeft)](Event&) { onLeft(); })
    , m_cameBack([this](Event&) {
        m_effect.off("added", m_cameBack);
        watch();
        cancel();
    })
{
}

void StageLeave::watch() { m_effect.on("removed", m_left); }

void StageLeave::begin()
{
    // Must come before the new "added" listener, which it would remove as well.
    m_effect.offAll();
    cancel();
    m_wait = delayedCall(kGraceSeconds, m_onStayedAway);
    m_effect.on("added", m_cameBack);
}

void StageLeave::cancel()
{
    if (m_wait)
        std::exchange(m_wait, nullptr)->cancel();
}
