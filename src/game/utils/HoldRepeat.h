#pragma once

#include "platform/display/Scheduler.h"

// Does something again and again, ever faster, while a control is held. It ends with its owner.
class HoldRepeat {
public:
    explicit HoldRepeat(double tickSeconds = 0.02);
    HoldRepeat(const HoldRepeat&) = delete;
    HoldRepeat& operator=(const HoldRepeat&) = delete;
    ~HoldRepeat() { stop(); }

    // At the touch. The repeat begins 0.3 s later and first acts at its tenth tick; the action may stop it.
    void start(Callback<void()> action, Callback<void()> onBegin = {});
    void stop();
    bool isRepeating() const { return m_isRepeating; } // False during the wait before it.

private:
    void begin(const Callback<void()>& onBegin);
    void tick();

    const double m_tickSeconds;
    Callback<void()> m_action;
    Ref<Animatable> m_call;
    int m_countdown = 0, m_divisor = 1;
    bool m_isRepeating = false;
};
