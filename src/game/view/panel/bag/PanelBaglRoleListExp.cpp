/*
 * Fills a popup with a tiled list of the player's heroes, one ItemRoleList for each, and announces
 * when the close button's handler has run.
 */
#include "game/view/panel/bag/PanelBaglRoleListExp.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/panel/rolelist/ItemRoleList.h"

namespace {

const bool isRegistered = registerPanel<PanelBaglRoleListExp>("PanelBaglRoleListExp");

constexpr int kTitleText = 20124;
constexpr Rect kList { 0, 78, 620, 640 };
constexpr double kGap = 20;

}

void PanelBaglRoleListExp::init()
{
    initPop({ .title = msg(kTitleText), .bgType = 2 });
    const Value heroes = Value::list();
    for (const auto& hero : userModel().getAvatars(/*isAddLeader*/ true, "bag_use_exp"))
        heroes.push(Value::owning(hero));
    // The area and its layout are set before the list is given its heroes.
    setList(kList.x, kList.y, kList.width, kList.height, ListLayout::tiledRows(kGap, kGap, RowAlign::Center));
    setTimeList<ItemRoleList>(heroes, { .autoMove = false });
    resetClose();
}

void PanelBaglRoleListExp::close_Click(Event& event)
{
    // The base handler goes first, so listeners hear of the closing after it has been dealt with.
    PanelBase::close_Click(event);
    announce(MainEvent::BAG_USEEXP);
}
