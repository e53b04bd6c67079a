/*
 * Shows the piece in a hero's slot and hosts one side part next to it: PanelEquipCom with the next
 * piece, or PanelEquipDetail with the sources of a material. init() settles which slot is meant
 * and writes it back to ModelBag, where PanelEquipCom reads it. An EQUIP_DETAIL_SHOW event swaps
 * the side part, and showNode() and closeNode() keep the arrow and the button in step with it.
 */
#include "game/view/panel/compose/PanelEquipInfo.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/bag/ModelBag.h"
#include "platform/display/Image.h"

using namespace role;

namespace {

const bool isRegistered = registerPanel<PanelEquipInfo>("PanelEquipInfo");

constexpr int kWornText = 21532, kConfirmText = 20045, kMakeText = 21531;
constexpr Rect kInfo { 22, 10, 265, 100 }; // Under the stats.
constexpr Rect kWorn { 20, 336, 265, 34 };
constexpr Point kArrow { 310, 72 };
constexpr double kArrowScale = 0.8;

// An item counts as a slot only if it is equipment and its state is not -1; a missing one is
// refused before its fields are read.
bool isSlot(const Ref<EquipData>& item)
{
    return item && item->type() == EquipConfig::EQUIP && item->state != -1;
}

}

PanelEquipInfo::PanelEquipInfo() = default;
PanelEquipInfo::~PanelEquipInfo() = default;

void PanelEquipInfo::init()
{
    initPop({ .w = kWidth, .h = kHeight, .bgType = kFrameType, .isClose = false });
    ModelBag& bag = model<ModelBag>();
    // It comes back by itself after a visit to a stage, with another item selected.
    m_slot = isSlot(bag.select) ? bag.select : bag.roleEquip_Select;
    if (!m_slot)
        return;
    // Both fields get the slot: PanelEquipCom takes it from select, and roleEquip_Select is what a
    // later init() falls back on once select holds something else.
    bag.select = bag.roleEquip_Select = m_slot;
    // The tag stays empty while the panel is open; clear() sets it to "role" again.
    m_slot->tag = {};

    const double y = addPiece(m_slot);
    if (m_slot->config)
        Place::label(*this, m_slot->config->info, { kInfo.x, y + kInfo.y, kInfo.width, kInfo.height },
            { .size = 20, .color = Config::COLOR_BLACK, .vAlign = "top" });
    const bool isWorn = m_slot->state == EquipData::kWorn;
    m_button = addBottomButton(isWorn ? kConfirmText : kMakeText, { this, &PanelEquipInfo::enter_Click });
    m_arrow = Place::picture(*this, Config::UI_BG_EQUIPARROW, kArrow, kArrowScale);
    // The arrow and the button must both exist before showNode() is called below, since the
    // override uses them without a check.
    m_arrow->setVisible(false);
    if (isWorn)
        Place::label(*this, msg(kWornText), kWorn,
            { .size = 22,
                .color = Config::COLOR_A4EC28,
                .align = "center",
                .isBold = true,
                .isOutlined = true });
    else
        showNode("PanelEquipCom");
    Tutorial::advanceAny();
    m_listeners.add(MainEvent::EQUIP_DETAIL_SHOW, { this, &PanelEquipInfo::EQUIP_DETAIL_SHOW });
}

void PanelEquipInfo::clear()
{
    m_listeners.clear();
    // There is no slot when init() left early.
    if (m_slot)
        m_slot->tag = "role";
    PanelBase::clear();
}

void PanelEquipInfo::showNode(
    std::string_view cl, std::string_view direct, bool isEffect, std::optional<Point> self)
{
    PanelBase::showNode(cl, direct, isEffect, self);
    // Asks _node rather than assuming success, so the arrow is seen and the button is disabled
    // only while a side part really stands there.
    m_arrow->setVisible(_node != nullptr);
    m_button->setEnabled(!_node, false, !_node);
}

void PanelEquipInfo::closeNode()
{
    PanelBase::closeNode();
    m_arrow->setVisible(false);
    m_button->setEnabled(true);
}

void PanelEquipInfo::enter_Click()
{
    if (m_slot->state == EquipData::kWorn)
        return closePanel(className());
    // Selected again, because PanelEquipCom reads its slot from the bag each time it is built.
    model<ModelBag>().select = m_slot;
    showNode("PanelEquipCom");
}

void PanelEquipInfo::EQUIP_DETAIL_SHOW(const Value& data)
{
    model<ModelBag>().framentId = data["fragmentId"].toText();
    showNode("PanelEquipDetail");
}
