#include "game/utils/Countdown.h"

#include "game/manager/TimeManager.h"
#include "game/utils/Tools.h"

#include <cmath>

namespace {

String textFor(double seconds)
{
    return std::isnan(seconds) ? "" : Tools::formatTime(std::max(seconds, 0.0));
}

}

Countdown::Countdown(std::string_view tickName)
    : m_name(tickName)
{
}

void Countdown::start(Run run)
{
    m_run = std::move(run);
    m_isRunning = true;
    TimeManager::instance().registerTick(m_name, [this](int) { tick(); });
    m_run.show(textFor(m_run.secondsLeft()));
}

// Once stopped, the name may belong to the countdown of a screen that was opened again.
void Countdown::stop()
{
    if (std::exchange(m_isRunning, false))
        TimeManager::instance().unregister(m_name);
}

void Countdown::tick()
{
    const Run run = m_run; // Its callbacks may end the owner.
    const double left = run.secondsLeft();
    if (left <= 0)
        stop();
    run.show(textFor(left));
    if (left <= 0)
        run.onEnd();
}
