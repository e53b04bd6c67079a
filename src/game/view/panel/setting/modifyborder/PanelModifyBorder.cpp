/*
 * Opens the list of borders with one ItemBorderRender for each entry of ModelSetting. The entries
 * are read once, in init(); a successful change closes the panel, so the list is not refreshed
 * while open.
 */
#include "game/view/panel/setting/modifyborder/PanelModifyBorder.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/panel/setting/ModelSetting.h"
#include "game/view/panel/setting/modifyborder/CommandModifyBorder.h"
#include "game/view/panel/setting/modifyborder/ItemBorderRender.h"
#include "game/view/panel/setting/modifyborder/ServerModifyBorder.h"

namespace {

const bool isRegistered = registerPanel<PanelModifyBorder>("PanelModifyBorder");

constexpr Point kSize { 480, 620 }, kList { 455, 580 };

}

void PanelModifyBorder::init()
{
    // Registered before the rows exist, so that the command is there for the first tap.
    CommandManager::instance().regsiter<CommandModifyBorder, ServerModifyBorder>(*this);
    initPop({ .w = kSize.x, .h = kSize.y, .bgType = 2 });
    // Centres the list: (480 - 455) / 2 = 12.5 from the side and (620 - 580) / 2 = 20 from the
    // top.
    setList((kSize.x - kList.x) / 2, (kSize.y - kList.y) / 2, kList.x, kList.y);
    setTimeList<ItemBorderRender>(model<ModelSetting>().getBorderBindList());
    resetClose();
}
