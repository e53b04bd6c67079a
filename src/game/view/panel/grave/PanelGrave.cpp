/*
 * Shows the weekday dungeons as a scrolling column of items and passes a recurring tick on to
 * them. init registers the command, dispatches "init" and then registers the tick. The rows handed
 * to bind become items, which are kept in m_items for tick to reach. clear undoes the tick and
 * empties both m_items and the shared cycleArr.
 */
#include "game/view/panel/grave/PanelGrave.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/TimeManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_ScrollContainer.h"
#include "game/view/panel/grave/CommandGrave.h"
#include "game/view/panel/grave/ItemGrave.h"
#include "game/view/panel/grave/ServerGrave.h"
#include "game/view/panel/pve/ModelPVE.h"

namespace {

const bool isRegistered = registerPanel<PanelGrave>("PanelGrave");

constexpr int kTitleText = 20793;
constexpr std::string_view kTick = "grave_time_tick";

constexpr double kWidth = 620, kHeight = 720;
constexpr Rect kList { 15, 80, 590, 622 };
constexpr double kItemStep = 208, kShadowReach = 15;

}

PanelGrave::PanelGrave() = default;
PanelGrave::~PanelGrave() = default;

void PanelGrave::init()
{
    initPop({ .title = msg(kTitleText), .w = kWidth, .h = kHeight, .bgType = 4, .closeType = 1 });
    _close->name = "back";
    CommandManager::instance().regsiter<CommandGrave, ServerGrave>(*this)->viewDispatch("init", {});
    TimeManager::instance().registerTick(kTick, { this, &PanelGrave::tick });
}

void PanelGrave::clear()
{
    // The tick is bound to this panel, so it has to be unregistered before the panel is torn down.
    TimeManager::instance().unregister(kTick);
    model<ModelPVE>().cycleArr.clear();
    m_items.clear();
    PanelBase::clear();
}

void PanelGrave::bind(const Value& rows)
{
    model<ModelPVE>().cycleArr.clear();
    const auto list = make<C_ScrollContainer>(kList.width, kList.height);
    list->setPosition(kList.x, kList.y);
    list->shadowReach = kShadowReach;
    list->scroll().setElasticEdges(false);
    addChild(list);
    for (const auto& [index, row] : rows.entries()) {
        const auto item = make<ItemGrave>();
        // The row's key decides the place: key 0 lies at 0 and key 2 at 416, so a gap in the keys
        // leaves a gap in the list.
        item->setY(index.toInt() * kItemStep);
        list->addChild(item);
        item->setData(row);
        m_items.push_back(item);
    }
}

void PanelGrave::tick(int)
{
    // Before bind has run the list is empty, and a tick does nothing.
    for (const auto& item : m_items)
        item->timeBegin();
}
