/*
 * Checks repeating and one-shot timers and the calendar on a clock that is moved by hand. The
 * fixture starts the clock at 0 and gives back real time at the end. pass() moves the clock first
 * and then fires what is due, so one call may cross several due times.
 */
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"

#include <cstdlib>

namespace {

struct TimerTest : testing::Test {
    TimerTest() { Clock::useTestTime(0); }
    ~TimerTest() override { Clock::useRealTime(); }

    void pass(double ms)
    {
        Clock::advance(ms);
        Timer::fireDue();
    }

    int count = 0;
};

}

TEST_F(TimerTest, firesWithoutDriftAtUnevenPasses)
{
    const auto timer = Timer::repeating(100, [this] { ++count; });
    for (int passes = 0; passes < 30; ++passes)
        pass(1000.0 / 30);
    EXPECT_EQ(count, 10);
    timer->cancel();
    pass(1000);
    EXPECT_EQ(count, 10);
    EXPECT_EQ(Timer::liveCount(), 0u);
}

TEST_F(TimerTest, makesUpOneLateFiringAPassAndFiveAtMost)
{
    const auto timer = Timer::repeating(100, [this] { ++count; });
    pass(2000);
    EXPECT_EQ(count, 1);
    // The 2000 ms held 20 due times, but six firings come of them: one in the long pass and five
    // here. Then 2010 + 90 reaches 2100, the next multiple of 100.
    for (int passes = 0; passes < 10; ++passes)
        pass(1);
    EXPECT_EQ(count, 6);
    pass(90);
    EXPECT_EQ(count, 7); // Back on its own grid.
    timer->cancel();
}

TEST_F(TimerTest, comesInOrderOfDueTimeAndNotAfterBeingCalledOff)
{
    String order;
    Ref<Timer> third;
    Timer::once(20, [&] {
        order += 'b';
        third->cancel();
        Timer::once(0, [&] { order += 'd'; });
    });
    third = Timer::once(30, [&] { order += 'c'; });
    Timer::once(10, [&] { order += 'a'; });
    pass(50);
    EXPECT_EQ(order, "ab");
    // A timer of 0 ms set during a pass waits for the next one, even when no time goes by.
    pass(0);
    EXPECT_EQ(order, "abd");
    EXPECT_FALSE(third->isLive());
}

TEST_F(TimerTest, theCalendarFollowsTheZoneAndFindsTheWayBack)
{
    // POSIX turns the sign: CST-8 is eight hours ahead of UTC, so 23:59:59 becomes 7:59:59 on the
    // 29th.
    setenv("TZ", "CST-8", 1);
    const CalendarTime time = Clock::calendar(951'782'399'250); // 2000-02-28 23:59:59.25 in UTC.
    EXPECT_EQ(time.day, 29);
    EXPECT_EQ(time.hour, 7);
    EXPECT_EQ(time.millisecond, 250);
    EXPECT_EQ(time.weekday, 2);
    EXPECT_EQ(Clock::instant(time), 951'782'399'250);
    // Day 60 of January runs over: 31 days of January and 29 of the leap February.
    EXPECT_EQ(Clock::instant({ .year = 2000,
                  .month = 1,
                  .day = 60,
                  .hour = 7,
                  .minute = 59,
                  .second = 59,
                  .millisecond = 250 }),
        951'782'399'250);
    unsetenv("TZ");
}
