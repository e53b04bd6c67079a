#pragma once

#include <cstdint>

// Both clocks of the application. Tests set them; nothing else reads the system's time.
struct CalendarTime {
    int year, month, day; // Month and day from 1.
    int hour, minute, second, millisecond;
    int weekday; // 0 is Sunday.
};

namespace Clock {

double sinceStart(); // Milliseconds since the application started.
double now(); // Milliseconds since 1970.
double withSleep(); // Like sinceStart(), but goes on while the computer sleeps. From an instant of its own.

CalendarTime calendar(double msSince1970); // In the device's time zone.
double instant(
    const CalendarTime& time); // The way back; fields beyond their range carry over, the weekday is ignored.

// From here on both clocks stand still but for advance(). The wall clock begins at nowMs.
void useTestTime(double nowMs);
void useRealTime();
void advance(double ms);
bool isTestTime();
void setNow(double nowMs); // Test time only: moves the wall clock alone.

}
