#include "game/view/panel/activity/ModelActivity.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/LocalStore.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Clock.h"

namespace {

constexpr double kOver = -1;
constexpr double kDayMs = 86'400'000;
constexpr double kStoredLateMs = 28'800'000; // Dates of the table stand 8 hours late.

// Of an activity that runs for some days from the account's creation; it ends on the hour.
double endOfDays(double createdMs, double days)
{
    const CalendarTime created = Clock::calendar(createdMs);
    return createdMs + days * kDayMs - (created.minute * 60 + created.second) * 1000.0;
}

}

double ModelActivity::getOverTime(const String& type) const
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    const Value config = game->cfg_PloySystemSimple[type];
    if (const Value days = config["day"]) {
        const double end
            = endOfDays(ModelManager::instance().getModel<ModelUser>()->add_Time, days.toNumber(0));
        return game->serverTime <= end ? end : kOver;
    }
    if (!config["end_time"].isDate())
        return kOver;
    const double end = config["end_time"].dateMs() - kStoredLateMs;
    return game->serverTime <= end ? end : end - game->serverTime;
}

bool ModelActivity::checkIsAllOver() const
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    for (const Value& type : game->cfg_PloySystemSimple["show_action"].items())
        if (getOverTime(type.toText()) >= 0)
            return false;
    return true;
}

bool ModelActivity::checkIsColse(const String& type) const
{
    const Value config = gameModel().cfg_PloySystemSimple[type];
    if (const Value days = config["day"])
        return gameModel().serverTime >= endOfDays(userModel().add_Time, days.toNumber(0));
    return gameModel().serverTime >= config["close_time"].dateMs() - kStoredLateMs; // Never without a date.
}

bool ModelActivity::checkLoginGiftIsGet() const
{
    const Value record = userModel().attrs["amass_login"];
    const int days = record[0].toInt();
    if (days == 0 || record[1].isEmpty())
        return false;
    for (const auto& [day, gift] : gameModel().cfg_PloySystemSimple["amass_login"]["gift"].entries()) {
        if (day.toInt() <= days && !record[1].holds(day))
            return false;
    }
    return true;
}

bool ModelActivity::checkAmassLoginTag() const { return !checkIsColse("amass_login") && !checkLoginGiftIsGet(); }

bool ModelActivity::checkIsGuide() const
{
    const Value record = userModel().attrs["amass_login"];
    return !record.isNone() && checkAmassLoginTag() && !record[1].holds(1);
}

bool ModelActivity::checkIsTag(const String& type) const
{
    if (type == "amass_login")
        return !checkAmassLoginTag();
    return LocalStore::getObject(LocalStore::ACTIVITY)[type].toBool(); // Its tab was seen.
}

bool ModelActivity::checkAllTag() const
{
    const Value settings = gameModel().cfg_PloySystemSimple;
    for (const Value& type : settings["show_action"].items()) {
        if (settings[type] && !checkIsColse(type.toText()) && !checkIsTag(type.toText()))
            return true;
    }
    return false;
}

void ModelActivity::checkChessTag() const
{
    if (gameModel().cfg_PloySystemSimple["chess"] && !checkIsTag("chess"))
        announce(MainEvent::ACTIVITY_UPDATE_TAG);
}
