/*
 * Opens the list of portraits with one ItemModifyHeadRender for each row of ModelSetting. The rows
 * are read once, in init(), and the panel closes after a successful change.
 */
#include "game/view/panel/setting/modifyhead/PanelModifyHead.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/panel/setting/ModelSetting.h"
#include "game/view/panel/setting/modifyhead/CommandModifyHead.h"
#include "game/view/panel/setting/modifyhead/ItemModifyHeadRender.h"
#include "game/view/panel/setting/modifyhead/ServerModifyHead.h"

namespace {

const bool isRegistered = registerPanel<PanelModifyHead>("PanelModifyHead");

constexpr Point kSize { 571, 682 }, kList { 532, 645 };

}

void PanelModifyHead::init()
{
    // Registered before the rows exist, so that the command is there for the first tap.
    CommandManager::instance().regsiter<CommandModifyHead, ServerModifyHead>(*this);
    initPop({ .w = kSize.x, .h = kSize.y, .bgType = 2 });
    // Centres the list: (571 - 532) / 2 = 19.5 from the side and (682 - 645) / 2 = 18.5 from the
    // top.
    setList((kSize.x - kList.x) / 2, (kSize.y - kList.y) / 2, kList.x, kList.y);
    setTimeList<ItemModifyHeadRender>(model<ModelSetting>().getHeadBindList());
    resetClose();
}
