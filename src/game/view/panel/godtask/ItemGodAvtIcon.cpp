/*
 * Shows a hero's portrait under a touch area and answers a tap according to the quest's step. The
 * hero is either to be summoned, or the player is asked whether to open that hero's page to raise
 * rank or stars.
 */
#include "game/view/panel/godtask/ItemGodAvtIcon.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/TouchArea.h"
#include "game/view/panel/godweapon/ModelGodTask.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"

namespace {

constexpr double kScale = 0.75, kSize = ItemCell::kSize * kScale;
constexpr int kStarQuestion = 22110, kRankQuestion = 22111;

}

ItemGodAvtIcon::ItemGodAvtIcon(String hero, Value row)
    : m_hero(std::move(hero))
    , m_row(std::move(row))
{
}

ItemGodAvtIcon::~ItemGodAvtIcon() = default;

void ItemGodAvtIcon::init()
{
    m_icon = GodParts::portrait(*this, m_hero, {}, kScale);
    placeTouchArea(*this, { 0, 0, kSize, kSize }, { this, &ItemGodAvtIcon::offerWay })->name
        = "god_hero_" + m_hero;
}

void ItemGodAvtIcon::showSelect(bool isSelected)
{
    // Before init() there is no portrait, and the call is lost.
    if (m_icon)
        m_icon->showSelect(isSelected);
}

void ItemGodAvtIcon::offerWay()
{
    const Value kind = m_row["cfg_data"]["type"];
    // A missing hero has no page to open, and a step that counts owned heroes isn't helped by
    // raising one.
    if (!userModel().avatars[m_hero] || kind == ModelGodTask::kOwn) {
        GodParts::offerSummoning();
        return;
    }
    const Value target = Value::record({ { "id", m_hero }, { "type", "equip" } });
    showQuestion(msg(kind == ModelGodTask::kRank ? kRankQuestion : kStarQuestion),
        [target] { announce(MainEvent::BREAK_ROLEINFO, target); });
}
