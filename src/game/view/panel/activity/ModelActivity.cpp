#include "game/view/panel/activity/ModelActivity.h"

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"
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
