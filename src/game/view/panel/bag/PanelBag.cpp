#include "game/view/panel/bag/PanelBag.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/panel/bag/CommandBag.h"
#include "game/view/panel/bag/ServerBag.h"

namespace {

const bool isRegistered = registerPanel<PanelBag>("PanelBag");

constexpr int kTabTexts[] { 20048, 20049, 20051, 20053 };

constexpr Point kSize { 620, 430 };
constexpr Rect kFirstTab { 40, 16, 110, 60 }, kGrid { 25, 76, 570, 338 };
constexpr Point kCellGap { 20, 5 };
constexpr double kGridMargin = 10, kGridIndent = 15;

}

PanelBag::PanelBag(const Value& args)
    : m_firstTab(args["tab"].toInt())
{
}

void PanelBag::init()
{
    initPop({ .w = kSize.x, .h = kSize.y });
    const Value tabs = Value::list();
    for (const int text : kTabTexts)
        tabs.push(msg(text));
    setTabBar(kFirstTab.x, kFirstTab.y, tabs, { this, [this](Event&) { tell("change_tab"); } }, {},
        kFirstTab.width, kFirstTab.height);
    if (m_firstTab == _tabBar->selectedIndex())
        tell("init");
    else
        _tabBar->setSelectedIndex(m_firstTab);
}

void PanelBag::tell(const char* action)
{
    const int tab = _tabBar->selectedIndex();
    ViewManager::instance().remember(*this, "tab", tab);
    CommandManager::instance().regsiter<CommandBag, ServerBag>(*this)->viewDispatch(
        action, Value::record({ { "index", tab } }));
}

void PanelBag::bind(const Value& items)
{
    ListLayout layout = ListLayout::tiledRows(kCellGap.x, kCellGap.y);
    layout.paddingTop = kGridMargin;
    layout.paddingLeft = kGridIndent;
    setList(kGrid.x, kGrid.y, kGrid.width, kGrid.height, layout);
    setTimeList<ItemEquip>(items, { .autoMove = false });
}

void PanelBag::showInfo()
{
    m_hasInfo = true;
    showNode("PanelBagInfo", "top");
}

void PanelBag::closeNode()
{
    if (std::exchange(m_hasInfo, false))
        PanelBase::closeNode();
}
