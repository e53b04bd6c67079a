#include "game/view/panel/roleinfo/PanelRoleLevelUp.h"

#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/Place.h"
#include "game/view/panel/roleinfo/ItemRoleLevelUp.h"
#include "platform/display/Image.h"

using namespace role;

namespace {

const bool isRegistered = registerPanel<PanelRoleLevelUp>("PanelRoleLevelUp");

constexpr int kTitleText = 21506, kExpText = 21507;
constexpr int kTitleType = 6, kTitleSize = 20;
constexpr double kTitleMoreWidth = 90;
constexpr Point kTitle { 169, 24 }, kBar { 108, 55 };
constexpr Rect kStrip { 22, 49, 296, 34 }, kExpLabel { 36, 49, 66, 34 };
constexpr Rect kList { 9, 88, 320, 312 };

Value experienceItems()
{
    ModelUser::Items items = userModel().getItemsByType(EquipConfig::CONSUMABLES, "show_description");
    std::erase_if(items, [](const auto& item) {
        return item->count <= 0 || !item->config || item->config->effect[0] != "exp";
    });
    std::ranges::stable_sort(items, {}, [](const auto& item) { return item->config->quality; });
    const Value rows = Value::list();
    for (const auto& item : items)
        rows.push(Value::record({ { "equip", Value::owning(item) }, { "count", item->count },
            { "index", rows.size() }, { "pz", item->config->quality } }));
    return rows;
}

}

PanelRoleLevelUp::PanelRoleLevelUp() = default;
PanelRoleLevelUp::~PanelRoleLevelUp() = default;

void PanelRoleLevelUp::init()
{
    initTab();
    const auto title
        = getTitle(msg(kTitleText), kTitleType, kTitleMoreWidth, Config::COLOR_WHITE, true, {}, kTitleSize);
    title->setPosition(kTitle.x, kTitle.y);
    addChild(title);
    Place::stretched(*this, Config::UI_BG_HALF, kStrip);
    Place::label(
        *this, msg(kExpText), kExpLabel, { .size = 20, .color = Config::COLOR_EFC293, .isBold = true });
    m_bar = make<C_Bar>("ui_bg_bar_2_0000", "ui_bg_bar_2_0002");
    m_bar->setPosition(kBar.x, kBar.y);
    addChild(m_bar);
    m_share = expShare(hero());
    m_bar->percent(m_share);

    m_rows = experienceItems();
    setList(kList.x, kList.y, kList.width, kList.height);
    setTimeList<ItemRoleLevelUp>(m_rows, { .autoMove = false });
    listen(MainEvent::ROLE_EXPUSE_ONMYSELF, { this, [this](const Value&) { moveBar(0); } });
    listen(MainEvent::ROLE_EXPUSE_COMPLETE, { this, &PanelRoleLevelUp::ROLE_EXPUSE_COMPLETE });
    listen(MainEvent::ROLE_UPDATELEVELUP, { this, &PanelRoleLevelUp::ROLE_UPDATELEVELUP });
}

void PanelRoleLevelUp::clear()
{
    if (const auto all = findModel<ModelRole>())
        all->dropPreview();
    PanelRoleTab::clear();
}

void PanelRoleLevelUp::moveBar(int laps)
{
    const double before = std::exchange(m_share, expShare(hero()));
    if (laps > 0 || m_share != before) // A full bar would run another lap.
        m_bar->update(laps + m_share);
}

void PanelRoleLevelUp::resetRow(int index)
{
    const Value row = m_rows[index];
    if (row.isNone())
        return;
    row.set("count", userModel().getItemCountById(row["equip"].as<EquipData>()->id));
    row.set("uses", 0);
    if (const auto shown = static_cast<ItemRoleLevelUp*>(_list->rowAt(index)))
        shown->initUI();
}

void PanelRoleLevelUp::ROLE_EXPUSE_COMPLETE(const Value&)
{
    moveBar(std::exchange(heroes().lvupNum, 0));
    resetRow(heroes().expSelectindex);
}

// Uses that were not sent were meant for the hero as it was.
void PanelRoleLevelUp::ROLE_UPDATELEVELUP(const Value&)
{
    m_share = expShare(hero());
    m_bar->percent(m_share);
    for (int index = 0; index < m_rows.size(); ++index)
        resetRow(index);
}
