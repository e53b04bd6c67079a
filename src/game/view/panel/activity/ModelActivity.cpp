/*
 * Answers when each activity runs and whether it needs a red dot. The window checks turn settings
 * into instants and compare them with the server's time; a kind either has dates or counts days
 * from the account's creation, and the branches on "day" keep the two apart. A missing date
 * becomes not-a-number, which makes comparisons false, so each result depends on how its test is
 * phrased. The dot checks build on these windows and on the player's records.
 */
#include "game/view/panel/activity/ModelActivity.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/chess/ModelChess.h"
#include "game/view/panel/rank/ModelRank.h"
#include "platform/app/Clock.h"

namespace {

constexpr double kOver = -1;

double now() { return gameModel().serverTime; }
double daysOf(std::string_view constant) { return systemConstant(constant).toNumber(0); }
Value listedKinds() { return gameModel().cfg_PloySystemSimple["show_action"]; }

// The dot goes out one cell before the end.
bool isRollFree()
{
    const Value record = userModel().attrs[ModelActivity::kChess];
    const Value board = ModelActivity::settingsOf(ModelActivity::kChess);
    return record && board && model<ModelChess>().getCDTime() <= 0
        && (!record["i"] || record["i"].toInt() < board["map"].size() - 1);
}

}

Value ModelActivity::settingsOf(const String& type) { return gameModel().cfg_PloySystemSimple[type]; }

String ModelActivity::dateKey(const String& type)
{
    const double start = Tools::instantOf(settingsOf(type)["start_time"]);
    if (std::isnan(start))
        return {};
    const CalendarTime date = Clock::calendar(start);
    return Tools::fillString(date.year, 4) + "-" + Tools::fillString(date.month, 2) + "-"
        + Tools::fillString(date.day, 2);
}

double ModelActivity::endOf(const String& type)
{
    const Value settings = settingsOf(type);
    if (!settings["day"])
        return Tools::instantOf(settings["end_time"]);
    // Days count from the account's creation, and end on the hour.
    const CalendarTime created = Clock::calendar(userModel().add_Time);
    // An account made at 10:25:30 with a day count of 3 loses 25 * 60 + 30 = 1530 seconds, so its
    // period ends three days later at 10:00:00.
    return userModel().add_Time + settings["day"].toNumber(0) * kDayMs
        - (created.minute * 60 + created.second) * 1000.0;
}

double ModelActivity::getOverTime(const String& type) const
{
    const double end = endOf(type);
    if (now() <= end)
        return end;
    // A dated kind that ended five seconds ago gives -5000; one that counts days, or has no end,
    // gives -1. Callers here look at the sign alone.
    return std::isnan(end) || settingsOf(type)["day"] ? kOver : end - now();
}

bool ModelActivity::checkIsInActivity(const String& type) const
{
    const Value settings = settingsOf(type);
    const double start = settings["day"] ? userModel().add_Time : Tools::instantOf(settings["start_time"]);
    return start <= now() && now() <= endOf(type);
}

bool ModelActivity::checkIsColse(const String& type) const
{
    const Value settings = settingsOf(type);
    // A kind that counts days closes as it ends. A dated one stays until its close time, which can
    // leave room for late claims, and without a close time it never closes.
    return now() >= (settings["day"] ? endOf(type) : Tools::instantOf(settings["close_time"]));
}

bool ModelActivity::checkIsStart(const String& type) const
{
    const double start = Tools::instantOf(settingsOf(type)["start_time"]);
    // With a show_time of 2, a kind counts from 48 hours before its start; one without a start
    // always does.
    return std::isnan(start) || start - now() <= daysOf("show_time") * kDayMs;
}

bool ModelActivity::checkIsAddTime(const String& type) const
{
    const Value settings = settingsOf(type);
    const double start = Tools::instantOf(settings["start_time"]);
    const double end = Tools::instantOf(settings["end_time"]);
    // A long period still tells its times before it starts. With a duration of 30, a kind of 45
    // days shows them until its start and hides them afterwards.
    if (!std::isnan(start))
        return !(end - start > daysOf("duration") * kDayMs && now() > start);
    return settings["day"] && settings["day"].toNumber(0) <= daysOf("duration");
}

bool ModelActivity::checkIsAllOver() const
{
    for (const Value& type : listedKinds().items()) {
        if (getOverTime(type.toText()) >= 0)
            return false;
    }
    return true;
}

bool ModelActivity::checkIsTag(const String& type) const
{
    if (type == kChess)
        return !isRollFree();
    if (type == kSpendGift)
        return !checkSpendGiftTag();
    if (type == kRecharge || type == kSpending)
        return !checkAmassBuyCostTag(type);
    if (type == kLogin)
        return !checkAmassLoginTag();
    if (type == kRanking)
        return !model<ModelRank>().checkTag();
    return LocalStore::getObject(LocalStore::ACTIVITY)[type].toBool(); // Its tab was seen.
}

bool ModelActivity::checkAllTag() const
{
    for (const Value& kind : listedKinds().items()) {
        // A listed kind without settings has no close time and so would pass as open; the first
        // test keeps it from lighting the icon.
        if (const String type = kind.toText(); settingsOf(type) && !checkIsColse(type) && !checkIsTag(type))
            return true;
    }
    return false;
}

void ModelActivity::checkChessTag() const
{
    if (isRollFree())
        announce(MainEvent::ACTIVITY_UPDATE_TAG);
}

bool ModelActivity::checkSpendGiftTag() const
{
    // Unlike the tiers, whose dot can last until closing, this gift loses its dot as soon as the
    // period is over.
    return !checkIsColse(kSpendGift) && getOverTime(kSpendGift) >= 0 && checkIsCanGetReward()
        && !checkSpendGiftIsGet();
}

bool ModelActivity::checkAmassBuyCostTag(const String& type) const
{
    return !checkIsColse(type) && userModel().attrs[type]["r"].size() < settingsOf(type)["cost"].size()
        && checkAmassBuyGiftCanGet(type);
}

bool ModelActivity::checkAmassLoginTag() const { return !checkIsColse(kLogin) && !checkLoginGiftIsGet(); }

bool ModelActivity::checkIsGuide() const
{
    const Value record = userModel().attrs[kLogin];
    return !record.isNone() && checkAmassLoginTag() && !record[1].holds(1);
}
