/*
 * Turns numbers into the texts and dates that players see. Duration splits a number of seconds
 * into units for formatTime and formatTimeSingle, and unit words come from the language table by
 * number. Clock texts and the choice of the next hour go by the game model's server time, which
 * counts as 0 without a model.
 */
#include "game/utils/Tools.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Clock.h"

namespace {

constexpr int kDay = 20035, kHour = 20036, kMinute = 20037, kSecond = 20038;
constexpr int kYearText = 35109, kMonthText = 35110, kDayText = 35111, kHourText = 35112;
constexpr int kSunday = 20277, kMonday = 20268;
// Table dates run eight hours ahead of real instants. getDate with isSub and instantOf both take
// these hours off, so applying both to one value would shift it twice.
constexpr double kTablesAheadMs = 8 * 3600 * 1000;

struct Duration {
    int64_t days, hours, minutes, seconds;

    // NaN and infinity count as 0, and the clamp keeps the cast to an integer defined. Fractions
    // of a second are dropped.
    explicit Duration(double value)
        : days(0)
        , hours(0)
        , minutes(0)
        , seconds(std::isfinite(value) ? static_cast<int64_t>(std::clamp(value, -1e15, 1e15)) : 0)
    {
        // The totals have to be worked out before the remainders cut them down. 93784 seconds are
        // 1563 minutes, 26 hours and 1 day, which leaves 1 day, 2 hours, 3 minutes and 4 seconds.
        minutes = seconds / 60;
        hours = minutes / 60;
        days = hours / 24;
        seconds %= 60;
        minutes %= 60;
        hours %= 24;
    }
};

String twoDigits(int64_t number) { return Tools::fillString(number, 2); }

String counted(int64_t number, int unitText)
{
    return std::to_string(number) + Tools::getLanguageStr(unitText);
}

double serverTime()
{
    const auto game = findModel<ModelGame>();
    return game ? game->serverTime : 0;
}

bool hasFraction(double number) { return std::trunc(number) != number; }

}

String Tools::formatTime(double value, bool style, bool isSecond, bool ceilDay)
{
    const Duration duration(value);
    // Shows just the largest unit that isn't 0, rounded down: 47 hours read as 1 day. Less than a
    // minute reads as 1 minute.
    if (ceilDay) {
        if (duration.days > 0)
            return counted(duration.days, kDay);
        return duration.hours > 0 ? counted(duration.hours, kHour)
                                  : counted(std::max<int64_t>(duration.minutes, 1), kMinute);
    }
    if (style) {
        // The clock form has no days, so they are folded into the hours, and 93784 seconds start
        // with 26. The hours are left out when they are 0.
        const int64_t hours = duration.days * 24 + duration.hours;
        return (hours > 0 ? twoDigits(hours) + ":" : String()) + twoDigits(duration.minutes)
            + (isSecond && duration.seconds >= 0 ? ":" + twoDigits(duration.seconds) : String());
    }
    return (duration.days > 0 ? counted(duration.days, kDay) : String())
        + (duration.hours > 0 ? counted(duration.hours, kHour) : String())
        + counted(duration.minutes, kMinute) + (isSecond ? counted(duration.seconds, kSecond) : String());
}

String Tools::formatTimes(double value, bool hasYear, bool hasMonth, bool hasDay, bool hasHour)
{
    const CalendarTime time = Clock::calendar(value);
    String text;
    if (hasYear)
        text += getLanguageStr(kYearText, { time.year });
    if (hasMonth)
        text += getLanguageStr(kMonthText, { time.month });
    if (hasDay)
        text += getLanguageStr(kDayText, { time.day });
    if (hasHour)
        text += getLanguageStr(kHourText, { time.hour });
    return text;
}

String Tools::formatTimeNow()
{
    const CalendarTime time = Clock::calendar(serverTime());
    return twoDigits(time.hour) + ":" + twoDigits(time.minute) + ":" + twoDigits(time.second);
}

int Tools::formatTimeSingle(double value, int type)
{
    const Duration duration(value);
    // Minutes and hours are what remains within the hour and the day, not totals: 93784 seconds
    // give 3 for type 0, 2 for type 1 and 1 for others.
    return static_cast<int>(type == 0 ? duration.minutes : type == 1 ? duration.hours : duration.days);
}

Value Tools::formatDate(double time) { return Value::date(time); }

Value Tools::getDate(double ms, bool isSub) { return Value::date(isSub ? ms - kTablesAheadMs : ms); }

double Tools::instantOf(const Value& tableDate) { return tableDate.toNumber() - kTablesAheadMs; }

String Tools::getWeekWord(int index)
{
    if (index < 0 || index > 6)
        return {};
    return getLanguageStr(index == 0 ? kSunday : kMonday + index - 1);
}

// Picks the first listed hour of today that is still ahead, so the list has to be in rising order.
// With 12, 18 and 21, half past seven in the evening gives 21; after 21 it wraps to 12.
int Tools::getTimeByHours(const Value& times)
{
    if (times.size() <= 1)
        return times[0].toInt();
    CalendarTime today = Clock::calendar(Clock::now());
    today.minute = today.second = today.millisecond = 0;
    for (const Value& hour : times.items()) {
        today.hour = hour.toInt();
        if (Clock::instant(today) > serverTime())
            return hour.toInt();
    }
    return times[0].toInt();
}

String Tools::toPercentage(double num, int ext)
{
    // Decimals appear only if the percentage has a fraction: 0.5 reads 50%, while 0.125 with ext 1
    // reads 12.5%.
    const double percent = num * 100;
    return fixedText(percent, hasFraction(percent) ? ext : 0) + "%";
}

int Tools::toInt(double num, int ext) { return toCeil(num, ext); }

// Rounding to ext places first keeps tiny binary errors from pushing a whole number up. With ext
// 2, 3.0000001 stays 3 but 3.01 becomes 4. toInt rounds up in the same way.
int Tools::toCeil(double num, int ext) { return numberToInt(std::ceil(roundTo(num, ext))); }

String Tools::toNumberString(double num, int ext)
{
    return fixedText(num, std::fmod(num * 10, 10) != 0 ? ext : 0);
}

double Tools::toNumber(double num, int ext) { return roundTo(num, std::fmod(num * 10, 10) != 0 ? ext : 0); }
