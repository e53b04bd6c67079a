/*
 * Tells when weekday dungeons can be entered, from their config rows, the player's records and the
 * server's clock, and reads the arena's daily limit and rank rewards. The cool-down and
 * opening-day methods look at the row in cycleSel, which has to be chosen first. checkGraveTag
 * instead goes through the ids of both groups and needs no choice.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/RangeKeys.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Clock.h"

namespace {

constexpr int kDungeons = 24; // Of the feature gates.
constexpr int kOpensOnText = 30268;
constexpr double kDayMs = 86'400'000;

// 0 or less once it has ended.
double coolDownMs(const Value& dungeonId)
{
    const Value entry = userModel().attrs["cycle_pve_t"][dungeonId];
    // The record is either the date itself or holds it under "time". Without one the end counts as
    // 0, far in the past, so there is no cool-down.
    return (entry.isDate() ? entry : entry["time"]).toNumber(0) - gameModel().serverTime;
}

}

Value ModelPVE::getCycleIds()
{
    const Value ids = Value::list();
    for (const int group : { 0, 1 })
        for (const Value& id : systemConstant("cycle_pve")[group].items())
            ids.push(id);
    return ids;
}

int ModelPVE::getWeekday() { return Clock::calendar(gameModel().serverTime).weekday; }

double ModelPVE::getCDTime() const
{
    const double leftMs = coolDownMs(cycleSel["id"]);
    // The test of type keeps a row left in cycleSel from showing a cool-down in another mode.
    return (type == GRAVE || type == GRAVEORE) && leftMs > 0 ? leftMs : -1;
}

int ModelPVE::getOPenTimeInt() const
{
    if (cycleSel["unlock"] != 0)
        return 0;
    const int today = getWeekday();
    int days = 0;
    // Starts with today and wraps past Saturday: on a Friday (5), a dungeon open on Mondays alone
    // stops at 3, since (5 + 3) % 7 is 1. If no day fits, the count ends at 7.
    while (days < kDaysOfAWeek && cycleSel["week_day"][(today + days) % kDaysOfAWeek] != 1)
        ++days;
    return days;
}

String ModelPVE::getOPenTime() const
{
    const int days = getOPenTimeInt();
    if (days == 0 || days == kDaysOfAWeek)
        return {};
    const CalendarTime opens = Clock::calendar(gameModel().serverTime + days * kDayMs);
    return msg(kOpensOnText, { opens.month, opens.day });
}

bool ModelPVE::checkGraveTag() const
{
    const ModelUser& user = userModel();
    if (!user.getUnlock(kDungeons))
        return false;
    for (const Value& id : getCycleIds().items()) {
        // One and the same dungeon has to meet every condition: tries left, open today, level
        // reached and no cool-down.
        const Value row = gameModel().cfg_CyclePve[id];
        if (user.getCycleCountById(id.toText()) < row["max_count"].toInt() && row["week_day"][getWeekday()]
            && row["battle"][0][1].toInt() <= user.lv && coolDownMs(id) <= 0)
            return true;
    }
    return false;
}

bool ModelPVE::isPvpBuy() const { return pvpMax <= userModel().attrs["pvp_count"].toInt(); }

Value ModelPVE::getRankGift(int rank) const { return entryForRank(pvpConfig["pvp_gift"], rank); }

int ModelPVE::getRankGiftMark(int rank) const { return getRankGift(rank)["mark"].toInt(); }
