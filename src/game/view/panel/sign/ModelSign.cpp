/*
 * Answers where the player stands in the month from the record's n and its two flags, and whether
 * a part of today's check-in is open. The two tag checks read the user's live record, not the
 * calendar's new_info_check.
 */
#include "game/view/panel/sign/ModelSign.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

// The days of the record's month; none offline.
Value daysOfMonth()
{
    return gameModel().onLine ? gameModel().cfg_CheckIn[userModel().attrs["check_in"]["m"]] : Value();
}

int daysDone(const Value& record, int more) { return numberToInt(record["n"].toNumber(0) + more); }

}

int ModelSign::todayOf(const Value& record)
{
    // Stays put while today's parts are done: n 4 with had_normal gives 4, then n 5 with both
    // flags gives 5 - 1 = 4.
    return daysDone(record, record["had_normal"] && record["had_vip"] ? -1 : 0);
}

int ModelSign::countOf(const Value& record)
{
    // In the same two steps this gives 4 + 1 = 5, then 5.
    return daysDone(record, record["had_normal"] && !record["had_vip"] ? 1 : 0);
}

bool ModelSign::checkNormalTag() const
{
    const Value record = userModel().attrs["check_in"], days = daysOfMonth();
    return days && todayOf(record) < days.size() && !record["had_normal"];
}

bool ModelSign::checkVipTag() const
{
    const Value record = userModel().attrs["check_in"];
    const int needed = daysOfMonth()[todayOf(record)]["vip_double"].toInt();
    return record["had_normal"] && !record["had_vip"] && needed > 0 && userModel().vip_Lv >= needed;
}
