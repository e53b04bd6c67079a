/*
 * Fills the right side of the zone chooser in answer to two bus events. SERVICE_UPDATE_ZONES sets
 * the heading and, when it carries a group, lists that group's zones; SERVICE_SHOWMY lists the
 * zones of the player's roles and leaves the heading alone. Both ways end in show(), which takes
 * away the old notice and builds the list again.
 */
#include "game/view/panel/servicelist/PanelServiceInfo.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/servicelist/ItemServiceInfo.h"
#include "game/view/panel/servicelist/ModelServiceList.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "platform/value/Sort.h"

namespace {

constexpr int kOwnText = 20669, kNoRolesText = 20671, kGroupText = 30237;

constexpr Point kSize { 368, 664 };
constexpr double kHeadingHeight = 56;
constexpr double kInset = 9;
constexpr uint32_t kHeadingColor = 0xFFCC5E, kEmptyColor = 0xEFDFD0;

}

PanelServiceInfo::PanelServiceInfo() { initNode(kSize.x, kSize.y, 2); }

void PanelServiceInfo::init()
{
    m_heading = make<C_TextField>("", kSize.x, kHeadingHeight, 25, kHeadingColor, "center", "center");
    m_heading->setFontBold(true);
    addChild(m_heading);
    m_listeners.add(MainEvent::SERVICE_UPDATE_ZONES, { this, &PanelServiceInfo::updateZones });
    m_listeners.add(MainEvent::SERVICE_SHOWMY, { this, &PanelServiceInfo::showOwn });
}

void PanelServiceInfo::clear()
{
    m_listeners.clear();
    PanelBase::clear();
}

// Without a record only the heading changes to the player's own zones; the rows stay until
// SERVICE_SHOWMY brings new ones.
void PanelServiceInfo::updateZones(const Value& data)
{
    if (!data.isRecord()) {
        m_heading->setText(msg(kOwnText));
        return;
    }
    // PanelServiceList::updateBg adds one to the group and this takes it off again: index 1 is
    // group 0, headed "1 - 10".
    const int group = data["index"].toInt() - 1;
    const auto model = findModel<ModelServiceList>();
    m_heading->setText(msg(kGroupText, { model->getBigService(group) }));
    // sortBy reorders the list it is given, so it gets a copy and zoneList keeps its order.
    const Value zones = _gameModel->zoneList[group].copyValues();
    sortBy(zones, { { "index", SortAs::Number, SortOrder::Descending } });
    show(zones);
}

void PanelServiceInfo::showOwn(const Value& reply)
{
    // With a mark of its own kind for the rows.
    const Value zones = Value::list();
    for (const Value& role : reply["data"].items()) {
        const Value row = role.copyValues();
        row.set("isRole", true);
        // A missing login time counts as 0, which puts the role below those with a time. Equal
        // times are settled by the higher level.
        row.set("login_ms", role["login_time"].toNumber(0));
        zones.push(row);
    }
    sortBy(zones,
        { { "login_ms", SortAs::Number, SortOrder::Descending },
            { "level", SortAs::Number, SortOrder::Descending } });
    show(zones);
    if (!zones.isEmpty())
        return;
    // The notice must be made after show(), which would otherwise remove it at once.
    m_empty = make<C_TextField>(msg(kNoRolesText), kSize.x - 40, 120, 25, kEmptyColor, "center", "center");
    m_empty->setPosition(20, kSize.y / 2 - 60);
    addChild(m_empty);
}

void PanelServiceInfo::show(const Value& zones)
{
    if (const auto empty = std::exchange(m_empty, nullptr))
        empty->removeFromParent(Disposal::Dispose);
    setList(kInset, kHeadingHeight, kSize.x - 2 * kInset, kSize.y - kHeadingHeight - kInset);
    setTimeList<ItemServiceInfo>(zones, { .noDataText = false });
}
