#include "game/utils/HoldRepeat.h"

#include "platform/display/Tween.h"

namespace {

constexpr double kWaitSeconds = 0.3;
// Each tick lowers the countdown, each action the divisor; it acts when the one divides the other.
constexpr int kCountdown = 200, kCountdownStep = 2, kDivisor = 20;

}

HoldRepeat::HoldRepeat(double tickSeconds)
    : m_tickSeconds(tickSeconds)
{
}

void HoldRepeat::start(Callback<void()> action, Callback<void()> onBegin)
{
    stop();
    m_action = std::move(action);
    m_countdown = kCountdown;
    m_divisor = kDivisor;
    m_call = delayedCall(kWaitSeconds, [this, onBegin = std::move(onBegin)] { begin(onBegin); });
}

void HoldRepeat::stop()
{
    m_isRepeating = false;
    if (m_call)
        std::exchange(m_call, nullptr)->cancel();
}

void HoldRepeat::begin(const Callback<void()>& onBegin)
{
    m_isRepeating = true;
    m_call = delayedCall(m_tickSeconds, [this] { tick(); }, { .repeatCount = 0 });
    onBegin();
}

void HoldRepeat::tick()
{
    m_countdown = std::max(m_countdown - kCountdownStep, 1);
    if (m_countdown % m_divisor != 0)
        return;
    m_divisor = std::max(m_divisor - 1, 1);
    m_action();
}
