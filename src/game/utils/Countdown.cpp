#include "game/utils/Countdown.h"

#include "game/manager/TimeManager.h"
#include "game/utils/Tools.h"

namespace {

String nextName()
{
    static uint64_t count = 0;
    return "countdown" + std::to_string(++count);
}

}

Countdown::Countdown()
    : m_name(nextName())
{
}

void Countdown::start(Run run)
{
    m_run = std::move(run);
    TimeManager::instance().registerTick(m_name, [this](int) { tick(); });
    m_run.show(Tools::formatTime(std::max(0.0, m_run.secondsLeft())));
}

void Countdown::stop() { TimeManager::instance().unregister(m_name); }

void Countdown::tick()
{
    const Run run = m_run; // Its callbacks may end the owner.
    const double left = std::max(0.0, run.secondsLeft());
    if (left == 0)
        stop();
    run.show(Tools::formatTime(left));
    if (left == 0)
        run.onEnd();
}
