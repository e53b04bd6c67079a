#pragma once

#include "platform/value/Callback.h"

// Shows the time that is left, at once and with each second of the game's ticker. It ends with its owner.
class Countdown {
public:
    struct Run {
        Callback<double()> secondsLeft; // Not a number shows as "", and never ends.
        Callback<void(const String& time)> show; // As Tools::formatTime writes it.
        Callback<void()> onEnd = {}; // With the first tick that finds no time left.
    };

    explicit Countdown(std::string_view tickName);
    Countdown(const Countdown&) = delete;
    Countdown& operator=(const Countdown&) = delete;
    ~Countdown() { stop(); }

    void start(Run run);
    void stop();

private:
    void tick();

    const String m_name;
    Run m_run;
    bool m_isRunning = false;
};
