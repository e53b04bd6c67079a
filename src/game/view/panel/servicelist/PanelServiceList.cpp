/*
 * Builds the zone chooser: the groups on the left, a PanelServiceInfo on the right, and then the
 * "getmylist" request through CommandServiceList. When the selection changes, updateBg has the
 * rows mark themselves again and tells the right side over the bus, so the two halves never call
 * each other.
 */
#include "game/view/panel/servicelist/PanelServiceList.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/servicelist/CommandServiceList.h"
#include "game/view/panel/servicelist/ItemServiceList.h"
#include "game/view/panel/servicelist/ModelServiceList.h"
#include "game/view/panel/servicelist/PanelServiceInfo.h"
#include "game/view/panel/servicelist/ServerService.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"

namespace {

const bool isRegistered = registerPanel<PanelServiceList>("PanelServiceList", { .regainsMask = true });

constexpr int kTitleText = 20670, kOwnText = 20669;

constexpr Point kSize { 610, 720 };
// The groups end at 28 + 176 = 204, which leaves a gap of 10 before the right side at 214.
constexpr Rect kGroups { 28, 84, 176, 606 };
constexpr Point kInfoPlace { 214, 28 };
constexpr uint32_t kTitleColor = 0x5D2800;

}

void PanelServiceList::init()
{
    initPop({ .w = kSize.x, .h = kSize.y });
    _gameModel->zoneConfig = _gameModel->setZones();

    const auto title
        = make<C_TextField>(msg(kTitleText), kGroups.width, 44, 25, kTitleColor, "center", "center");
    title->setFontBold(true);
    title->setPosition(kGroups.x, 34);
    addChild(title);
    fillGroups();

    const auto info = make<PanelServiceInfo>();
    addChild(info);
    // kInfoPlace is a top left corner, but the panel is placed by its middle, so half its size is
    // added: 214 + 368 / 2 = 398 across and 28 + 664 / 2 = 360 down.
    info->setPosition(kInfoPlace.x + info->width() / 2, kInfoPlace.y + info->height() / 2);
    resetClose();

    // The request goes out last, when both sides are in place to show the answer.
    CommandManager::instance().regsiter<CommandServiceList, ServerService>(*this)->viewDispatch(
        "getmylist", {});
}

void PanelServiceList::clear()
{
    // Puts the selection back on the first row for the next opening. The model's clear() leaves
    // myService as it is.
    if (const auto model = findModel<ModelServiceList>())
        model->clear();
    PanelBase::clear();
}

void PanelServiceList::fillGroups()
{
    const auto model = findModel<ModelServiceList>();
    const Value rows = Value::list({ Value::record({ { "name", msg(kOwnText) } }) });
    // Counts down, so that the last group comes first: three groups give the rows 2, 1, 0 under
    // the player's own. With no zones only the own row remains.
    for (int group = _gameModel->zoneList.size(); group-- > 0;)
        rows.push(Value::record({ { "name", model->getBigService(group) }, { "group", group } }));
    setList(kGroups.x, kGroups.y, kGroups.width, kGroups.height);
    _list->setRows([] { return Ref<ListRow>(make<ItemServiceList>()); }, make<Collection>(rows));
    for (const auto& shadow : { _shadow1, _shadow2 })
        shadow->setAlpha(0);
}

void PanelServiceList::updateBg(int index, bool isUpdate)
{
    // The cast holds because fillGroups gives the list no other kind of row.
    for (const auto& row : _list->rows())
        static_cast<ItemServiceList&>(*row).showSelected();
    announce(MainEvent::SERVICE_UPDATE_ZONES, isUpdate ? Value::record({ { "index", index + 1 } }) : Value());
}
