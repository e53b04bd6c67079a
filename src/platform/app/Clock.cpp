/*
 * Gives the time since the start, the time including sleep and the calendar time, and converts
 * between milliseconds and local calendar fields. All three readings switch to g_test while test
 * time is on; there, time moves only through advance and setNow. The conversions use the system's
 * time zone even then.
 */
#include "platform/app/Clock.h"

#include <chrono>
#include <ctime>

namespace {

using Steady = std::chrono::steady_clock;

const Steady::time_point g_start = Steady::now();

struct TestTime {
    bool isOn = false;
    double sinceStart = 0;
    double now = 0;
} g_test;

// Beyond this the calendar's own arithmetic would overflow.
constexpr double kFurthestMs = 8.64e15;
// Steps of a third of a hundred milliseconds add up to a whole second only nearly.
constexpr double kRoundingMs = 0.001;

}

double Clock::sinceStart()
{
    if (g_test.isOn)
        return g_test.sinceStart;
    // A steady clock does not jump when the system's time is set, so differences between readings
    // hold.
    return std::chrono::duration<double, std::milli>(Steady::now() - g_start).count();
}

double Clock::withSleep()
{
    if (g_test.isOn)
        return g_test.sinceStart;
    timespec time {};
    // This clock goes on while the machine is suspended. It counts from boot, not from g_start, so
    // its readings do not compare with those of sinceStart.
    clock_gettime(CLOCK_BOOTTIME, &time);
    return static_cast<double>(time.tv_sec) * 1000 + static_cast<double>(time.tv_nsec) / 1e6;
}

double Clock::now()
{
    if (g_test.isOn)
        return std::floor(g_test.now + kRoundingMs);
    const auto since1970 = std::chrono::system_clock::now().time_since_epoch();
    return static_cast<double>(std::chrono::duration_cast<std::chrono::milliseconds>(since1970).count());
}

CalendarTime Clock::calendar(double msSince1970)
{
    // NaN would pass through the clamp, and converting it to an integer is undefined.
    if (std::isnan(msSince1970))
        msSince1970 = 0;
    const double ms = std::floor(std::clamp(msSince1970, -kFurthestMs, kFurthestMs));
    // Rounding down keeps the milliseconds positive before 1970: -1 ms becomes second -1 and
    // millisecond 999, where cutting off would give second 0 and millisecond -1.
    const double seconds = std::floor(ms / 1000);
    const auto time = static_cast<std::time_t>(seconds);
    std::tm fields {};
    tzset(); // localtime_r alone need not notice that the zone changed.
    localtime_r(&time, &fields);
    return { fields.tm_year + 1900, fields.tm_mon + 1, fields.tm_mday, fields.tm_hour, fields.tm_min,
        fields.tm_sec, static_cast<int>(ms - seconds * 1000), fields.tm_wday };
}

double Clock::instant(const CalendarTime& time)
{
    constexpr int kFurthestYear = 275'000; // As far as kFurthestMs.
    std::tm fields {};
    fields.tm_year = std::clamp(time.year, -kFurthestYear, kFurthestYear) - 1900;
    // Values out of range carry over in mktime: month 13 of 2023 is January 2024. The limits keep
    // the numbers small enough for int.
    fields.tm_mon = std::clamp(time.month, -12 * kFurthestYear, 12 * kFurthestYear) - 1;
    fields.tm_mday = time.day;
    fields.tm_hour = time.hour;
    fields.tm_min = time.minute;
    fields.tm_sec = time.second;
    fields.tm_isdst = -1; // The zone's own rules decide.
    return static_cast<double>(std::mktime(&fields)) * 1000 + time.millisecond;
}

void Clock::useTestTime(double nowMs) { g_test = { true, 0, nowMs }; }

void Clock::useRealTime() { g_test.isOn = false; }

void Clock::advance(double ms)
{
    assert(g_test.isOn && ms >= 0);
    g_test.sinceStart += ms;
    g_test.now += ms;
}

bool Clock::isTestTime() { return g_test.isOn; }

void Clock::setNow(double nowMs)
{
    assert(g_test.isOn);
    // Only the calendar time jumps, as when somebody sets the system's clock; sinceStart stays
    // where it was.
    g_test.now = nowMs;
}
