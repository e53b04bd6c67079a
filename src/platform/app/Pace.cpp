#include "platform/app/Pace.h"

#include "platform/display/Stage.h"

namespace {

constexpr double kPassMs = 1000.0 / 60;
constexpr double kFrameMs = 1000.0 / Stage::kFrameRate;
constexpr double kEarlyMs = 4; // A frame event due so soon comes with this pass.
constexpr double kReserveMs = 2; // Left before the monitor's next picture.
constexpr double kBlockedMs = 1; // The monitor made us wait.

}

Pace::Pass Pace::begin(double now)
{
    const Pass pass { (now - m_lastPass) / 1000, now >= m_nextFrame - kEarlyMs };
    m_lastPass = now;
    if (pass.hasFrame) {
        m_nextFrame += kFrameMs;
        if (m_nextFrame < now) // Late frame events are not made up.
            m_nextFrame = now + kFrameMs;
    }
    return pass;
}

void Pace::drawn(double now)
{
    m_workMs = std::max(now - m_lastPass, m_workMs * 0.95);
    m_drawnAt = now;
}

void Pace::end(double now)
{
    // Where the monitor holds up the swap, the next pass begins just before its next picture: the waiting is
    // then ours, and answers are delivered meanwhile.
    const bool isBlocked = now - m_drawnAt > kBlockedMs;
    m_nextPass = m_lastPass + kPassMs;
    if (isBlocked)
        m_nextPass = std::max(m_nextPass - kReserveMs / 2, now + kPassMs - m_workMs - kReserveMs);
}
