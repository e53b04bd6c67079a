#include "game/view/panel/graveore/ModelGraveOre.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/ModelManager.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr int kSearchLimit = 0, kBattleLimit = 1;

// Never without a beginning.
bool hasRunOut(const Value& since, int limit)
{
    const double minutes = systemConstant("grave")["limit_time"][limit].toNumber(0);
    return gameModel().serverTime >= since.toNumber() + minutes * 60'000;
}

}

bool ModelGraveOre::findIsFinish() const
{
    const Value mine = ModelManager::instance().getModel<ModelUser>()->attrs["grave"];
    const double end = mine["t"].dateMs() + mine["mode"].toNumber(0) * 60'000;
    return ModelManager::instance().getModel<ModelGame>()->serverTime >= end; // Never without a mine.
}

String ModelGraveOre::getCurrentFindType() const
{
    if (ModelManager::instance().getModel<ModelUser>()->attrs["grave"].isEmpty())
        return "grave_find_start";
    return findIsFinish() ? "grave_find_end" : "grave_find_ing";
}

bool ModelGraveOre::checkSearchTeamIsOver() const
{
    const Value robbery = userModel().attrs["grave_battle"];
    return robbery["battle_t"].isNone() && hasRunOut(robbery["search_t"], kSearchLimit);
}

bool ModelGraveOre::checkBattleTimeIsOver() const
{
    return hasRunOut(userModel().attrs["grave_battle"]["battle_t"], kBattleLimit);
}

void ModelGraveOre::checkTag() const
{
    const auto user = ModelManager::instance().getModel<ModelUser>();
    const bool isNews = findIsFinish() || user->graveTimeOld != user->graveTime || user->graveTag;
    DispatchManager::instance().dispatch(
        MainEvent::UPDATE_TAG, Value::record({ { "id", GRAVEORE_TAG }, { "tag", isNews } }));
}
