#include "game/view/panel/sign/ModelSign.h"

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

const ModelUser& user() { return *ModelManager::instance().getModel<ModelUser>(); }

// The days of the record's month; none offline.
Value daysOfMonth()
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    return game->onLine ? game->cfg_CheckIn[user().attrs["check_in"]["m"]] : Value();
}

// Position of today in the month; a day that is done counts already.
int today(const Value& record)
{
    const bool isDone = record["had_normal"] && record["had_vip"];
    return record["n"].toInt() - (isDone ? 1 : 0);
}

}

bool ModelSign::checkNormalTag() const
{
    const Value record = user().attrs["check_in"];
    return today(record) < daysOfMonth().size() && !record["had_normal"];
}

bool ModelSign::checkVipTag() const
{
    const Value record = user().attrs["check_in"];
    const int needed = daysOfMonth()[today(record)]["vip_double"].toInt();
    return record["had_normal"] && !record["had_vip"] && needed > 0 && user().vip_Lv >= needed;
}
