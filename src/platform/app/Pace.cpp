#include "platform/app/Pace.h"

#include "platform/display/Stage.h"

namespace {

constexpr double kPassMs = 1000.0 / 60;
constexpr double kFrameMs = 1000.0 / Stage::kFrameRate;
constexpr double kEarlyMs = 4; // A frame event due so soon comes with this pass.
constexpr double kReserveMs = 2; // Left before the monitor's next picture.
constexpr double kSlideMs = 0.3; // Most that a pass is put off to come closer to it.

}

Pace::Pass Pace::begin(double now)
{
    const Pass pass { (now - m_lastPass) / 1000, now >= m_nextFrame - kEarlyMs };
    m_lastPass = now;
    // Late frame events are not made up, yet the next one keeps to the beat.
    if (pass.hasFrame)
        m_nextFrame += kFrameMs * (1 + std::floor(std::max(0.0, now + kEarlyMs - m_nextFrame) / kFrameMs));
    return pass;
}

void Pace::drawn(double now)
{
    m_workMs = std::max(now - m_lastPass, m_workMs * 0.95);
    m_drawnAt = now;
}

void Pace::end(double now)
{
    m_nextPass = std::max(m_nextPass + kPassMs, now);
    // Where the monitor holds up the swap, passes slide toward its next picture: the waiting is then ours,
    // and answers are delivered meanwhile. The longest pass of late must still be in time.
    const double spare = now - m_drawnAt - (m_workMs - (m_drawnAt - m_lastPass)) - kReserveMs;
    m_nextPass += std::clamp(spare, 0.0, kSlideMs);
}
