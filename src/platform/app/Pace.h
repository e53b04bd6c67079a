#pragma once

// Decides when passes and frame events come: passes up to 60 a second, in step with the monitor, and 30 frame
// events a second whatever the monitor. Times are milliseconds.
class Pace {
public:
    explicit Pace(double now)
        : m_lastPass(now)
        , m_nextFrame(now)
        , m_nextPass(now)
    {
    }

    struct Pass {
        double seconds; // Since the last one.
        bool hasFrame;
    };
    Pass begin(double now);
    void drawn(double now); // The work is done; from here on the monitor is waited for.
    void end(double now);
    double msToNext(double now) const { return m_nextPass - now; }

private:
    double m_lastPass;
    double m_nextFrame;
    double m_nextPass;
    double m_drawnAt = 0;
    double m_workMs = 0; // How long a pass takes, slowly forgetting.
};
