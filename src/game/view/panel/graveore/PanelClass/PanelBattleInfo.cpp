/*
 * Requests the robbery reports over the bus and lists them when they come. init marks them as
 * seen, subscribes and announces the request; the answer arrives as GRAVE_GET_BATTLEINFO_OVER,
 * whose rows go into the list as they are, already sorted.
 */
#include "game/view/panel/graveore/PanelClass/PanelBattleInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/panel/graveore/ToolsClass/ItemBattleInfo.h"

namespace {

const bool isRegistered = registerPanel<PanelBattleInfo>("PanelBattleInfo");

constexpr int kTitleText = 22729;
constexpr double kWidth = 600, kHeight = 521;
constexpr Rect kList { 25, 80, ItemBattleInfo::kSize.x, 418 };

}

void PanelBattleInfo::init()
{
    initPop({ .title = msg(kTitleText), .w = kWidth, .h = kHeight, .bgType = 4 });
    setList(kList.x, kList.y, kList.width, kList.height, verticalLayout());
    ModelUser& user = userModel();
    // Levelling the times and dropping the tag makes hasNewReports false.
    user.graveTimeOld = user.graveTime;
    user.graveTag = false;
    // Listening starts before the request, so that even an immediate answer is caught.
    m_listeners.add(MainEvent::GRAVE_GET_BATTLEINFO_OVER, { this, &PanelBattleInfo::reportsCame });
    announce(MainEvent::GRAVE_GET_BATTLEINFO);
}

void PanelBattleInfo::clear()
{
    m_listeners.clear();
    PanelBase::clear();
}

void PanelBattleInfo::reportsCame(const Value& data) { setTimeList<ItemBattleInfo>(data["data"]); }
