/*
 * Runs Pace against a simulated clock in milliseconds. Each pass calls begin, adds the work time,
 * calls drawn, blocks until the monitor's next picture, calls end and rests for msToNext. From
 * this play derives passes and frames a second and the share of waiting that was Pace's own.
 */
#include "platform/app/Pace.h"

namespace {

struct Rates {
    double passes, frames, waitedShare; // A second; and how much of the waiting was not the monitor's.
};

// Ten seconds in which each swap waits for the monitor's next picture.
Rates play(double monitorHz, double workMs)
{
    constexpr double kSeconds = 10;
    double now = 0, waited = 0, blocked = 0;
    int passes = 0, frames = 0;
    Pace pace(now);
    while (now < kSeconds * 1000) {
        ++passes;
        frames += pace.begin(now).hasFrame;
        now += workMs;
        pace.drawn(now);
        const double period = 1000 / monitorHz;
        // Rounds up to a whole period: at 60 Hz, work done at 3 ms is shown at 16.67 ms, which
        // blocks for 13.67.
        const double shown = std::ceil(now / period) * period;
        blocked += shown - now;
        now = shown;
        pace.end(now);
        const double rest = std::max(0.0, pace.msToNext(now));
        waited += rest;
        now += rest;
    }
    return { passes / kSeconds, frames / kSeconds, waited / (waited + blocked) };
}

}

TEST(Pace, keepsThirtyFramesASecondWhateverTheMonitor)
{
    struct Case {
        double monitorHz, workMs, passes;
    };
    for (const Case& one : { Case { 60, 3, 60 }, { 59.94, 10, 59.94 }, { 75, 3, 60 }, { 144, 3, 60 },
             { 60, 20, 30 }, { 50, 3, 50 } }) {
        SCOPED_TRACE(one.monitorHz);
        const Rates rates = play(one.monitorHz, one.workMs);
        EXPECT_NEAR(rates.frames, 30, 0.3);
        EXPECT_LE(rates.passes, 62);
        // Leaves room for missed pictures: 60 expected passes may drop to 47.4.
        EXPECT_GE(rates.passes, one.passes * 0.79);
    }
}

TEST(Pace, waitsItselfRatherThanForTheMonitorSoThatAnswersCome) { EXPECT_GT(play(60, 3).waitedShare, 0.7); }
