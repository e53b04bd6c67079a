/*
 * Shows a row for one experience item, whose button can be tapped or held. While it is held,
 * useOne() runs again and again, adding to ModelRole::addExp and to the "uses" in the row's data,
 * and CommandRoleInfo previews the hero. Letting go calls sendUses(), which asks for all the
 * counted uses in a single request. The server hears nothing before that.
 */
#include "game/view/panel/roleinfo/ItemRoleLevelUp.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Place.h"
#include "game/view/control/Tap.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/roleinfo/RoleParts.h"
#include "platform/display/Touch.h"
#include "platform/ui/ScrollContainer.h"

using namespace role;

namespace {

constexpr int kUseText = 20086, kUsedUpText = 21508, kTopLevelText = 20196;
constexpr Rect kRow { 0, 0, 310, 105 }, kPlate { 3, 0, 304, 105 };
constexpr Point kCell { 10, 7 };
constexpr Rect kCount { 10, 68, 85, 30 }, kName { 110, 8, 190, 32 }, kUses { 110, 50, 86, 40 };
constexpr Rect kButton { 200, 44, 96, 50 };
constexpr double kButtonReach = 10;

}

ItemRoleLevelUp::ItemRoleLevelUp() = default;
ItemRoleLevelUp::~ItemRoleLevelUp() = default;

double ItemRoleLevelUp::width() const { return kRow.width; }
double ItemRoleLevelUp::height() const { return kRow.height; }
const EquipData& ItemRoleLevelUp::item() const { return *data()["equip"].as<EquipData>(); }

void ItemRoleLevelUp::init()
{
    Place::plate(*this, "ui_bg_skill_0001", kPlate);
    addItemCell(*this, Ref<EquipData>(data()["equip"].as<EquipData>()), kCell);
    Place::label(
        *this, item().config->name, kName, { .size = 22, .color = Config::COLOR_5D2800, .isBold = true });
    m_count = Place::label(*this, "", kCount, { .size = 24, .align = "right", .isOutlined = true });
    m_uses = Place::label(
        *this, "", kUses, { .size = 26, .color = Config::COLOR_YELLOW, .isBold = true, .isOutlined = true });
    const auto button = Place::button(*this, msg(kUseText), C_Button::NORMAL1, kButton, {});
    button->name = "use" + item().id;
    // Widens the touch area by 10 on each side, from 96 x 50 to 116 x 70.
    button->addClickRect(kButton.width + 2 * kButtonReach, kButton.height + 2 * kButtonReach);
    button->on(TouchEvent::kType, this, &ItemRoleLevelUp::buttonTouched);
    showCounts();
}

void ItemRoleLevelUp::clear()
{
    m_hold.stop();
    m_pressedAt.reset();
    m_count = m_uses = nullptr;
    ItemBase::clear();
}

void ItemRoleLevelUp::showCounts()
{
    // Shows what would be left. A count of 3 with 2 uses gives 1, and more uses than items give 0
    // and not a negative number.
    m_count->setText(std::to_string(std::max(data()["count"].toInt(), uses()) - uses()));
    m_uses->setText(uses() > 1 ? "x" + std::to_string(uses()) : String());
}

void ItemRoleLevelUp::buttonTouched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this);
    if (!touch || touch->phase == TouchPhase::Hover)
        return;
    if (touch->isBrokenOff || ScrollContainer::isScrollingAround(*this)) {
        m_hold.stop();
        // With no starting point, a later end of this touch sends nothing.
        m_pressedAt.reset();
    } else if (touch->phase == TouchPhase::Began) {
        if (data()["count"].toInt() <= 0)
            return toast(kUsedUpText);
        m_pressedAt = touch->global;
        m_hold.start({ this, &ItemRoleLevelUp::useOne });
    } else if (m_pressedAt && touch->phase == TouchPhase::Ended) {
        sendUses();
    } else if (m_pressedAt
        && !(isWithinTap(touch->global, *m_pressedAt) && kRow.contains(touch->position(*this)))) {
        // Leaving the row or moving too far stops the counting but keeps m_pressedAt, so the uses
        // counted so far are still sent at the end of the touch.
        m_hold.stop();
    }
}

void ItemRoleLevelUp::useOne()
{
    ModelRole& heroes = model<ModelRole>();
    const ModelUser& user = userModel();
    const int exp = item().config->effect[1].toInt();
    // Once experience has been added, select may be a preview, so the state before this step is
    // worked out from the id and the sum.
    const auto before
        = heroes.addExp == 0 ? heroes.select : user.getAvatarByExp(heroes.select->id, heroes.addExp);
    // Added in 64 bits and then clamped, because a long hold could overflow an int.
    heroes.addExp = static_cast<int>(
        std::clamp<int64_t>(int64_t { heroes.addExp } + exp, 0, std::numeric_limits<int>::max()));
    const auto after = user.getAvatarByExp(heroes.select->id, heroes.addExp);
    const bool isGrown = !before || !after || isFullyGrown(*before);
    // With 3 items held and 3 uses counted, the fourth step stops here. The uses stay, so letting
    // go still sends them.
    if (isGrown || uses() >= user.getItemCountById(item().id)) {
        heroes.addExp = 0;
        m_hold.stop();
        return toast(isGrown ? kTopLevelText : kUsedUpText);
    }
    if (after->lv > before->lv)
        announce(MainEvent::ROLE_EXPUSE_LEVELUP);
    data().set("uses", uses() + 1);
    showCounts();
    announce(MainEvent::ROLE_EXPUSE_ONMYSELF, Value::record({ { "exp", exp } }));
}

void ItemRoleLevelUp::sendUses()
{
    m_hold.stop();
    m_pressedAt.reset();
    ModelRole& heroes = model<ModelRole>();
    heroes.expSelectindex = data()["index"].toInt();
    // A tap that ended before any step has 0 uses and counts as one. With 3 wanted and 2 held, the
    // message appears and 2 are sent.
    const int wanted = std::max(uses(), 1), held = userModel().getItemCountById(item().id);
    if (wanted > held)
        toast(kUsedUpText);
    if (held <= 0)
        return;
    // Checked only for a plain tap. After a hold, select may be a preview at its top, and the uses
    // that led there must still be sent.
    if (uses() == 0 && isFullyGrown(*heroes.select))
        return toast(kTopLevelText);
    // Cleared before the request goes out, so the next press counts from 0.
    data().set("uses", 0);
    announce(MainEvent::ROLE_EXP_USE,
        Value::record({ { "cid", item().id },
            { "info", Value::record({ { heroes.select->id, std::min(wanted, held) } }) } }));
}
