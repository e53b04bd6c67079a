/*
 * Shows the piece that comes next for the slot selected in ModelBag, with a row of the materials
 * it takes, and asks for it to be made and worn. init() compares the materials with what the user
 * owns and marks the slot when they suffice. That state then picks both the label of the button
 * and what enter_Click() does: announce the change for the hero selected in ModelRole, or just
 * fold this card away.
 */
#include "game/view/panel/compose/PanelEquipCom.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/roleinfo/RoleParts.h"
#include "platform/display/Image.h"
#include "platform/value/Sort.h"

using namespace role;

namespace {

// The name must stay as it is, since PanelEquipInfo and PanelEquipDetail show this card by that
// text.
const bool isRegistered = registerPanel<PanelEquipCom>("PanelEquipCom");

constexpr int kMaterialsText = 21620, kCountText = 30004, kWearText = 20191, kConfirmText = 20045,
              kLackingText = 20255;
constexpr Rect kStrip { 20, 256, 265, 32 };
constexpr double kMaterialsY = 295, kMaterialPitch = 85, kMaterialScale = 0.8;

}

PanelEquipCom::PanelEquipCom() = default;
PanelEquipCom::~PanelEquipCom() = default;

void PanelEquipCom::init()
{
    initNode(kWidth, kHeight, kFrameType);
    _bg->setTouchable(true);
    m_slot = model<ModelBag>().select;
    if (!m_slot)
        return;
    addPiece(make<EquipData>(m_slot->getEquipNextId(), 1));
    Place::stretched(*this, Config::UI_BG_TITLETEXT, kStrip);
    Place::label(
        *this, msg(kMaterialsText), kStrip, { .size = 20, .color = Config::COLOR_YELLOW, .align = "center" });
    addMaterials();
    if (hasMaterials())
        m_slot->state = EquipData::kCanBeMade;
    // Read after the mark above, so a slot whose materials have just become sufficient gets the
    // wear button at once.
    const bool canBeMade = m_slot->state == EquipData::kCanBeMade;
    const auto button
        = addBottomButton(canBeMade ? kWearText : kConfirmText, { this, &PanelEquipCom::enter_Click });
    if (canBeMade) {
        ignoreSecondTap(*button);
        Tutorial::advanceAny();
    }
}

bool PanelEquipCom::hasMaterials() const
{
    // One material that falls short is enough to refuse. A slot that needs no materials passes, as
    // the loop has nothing to check.
    for (const auto& [id, count] : m_slot->getFragmentId().entries())
        if (userModel().getItemCountById(id.toText()) < count.toInt())
            return false;
    return true;
}

void PanelEquipCom::addMaterials()
{
    const Value need = m_slot->getFragmentId();
    const Value ids = Tools::ObjectToArray(need);
    sortBy(ids, { { "", SortAs::TextWithoutCase } });
    // Centres the row: three materials take two pitches, 170, plus one scaled cell, and half of
    // what is left of the 305 width goes before the first.
    double x = (kWidth - (need.size() - 1) * kMaterialPitch - ItemCell::kSize * kMaterialScale) / 2;
    for (const Value& item : ids.items()) {
        const String id = item.toText();
        const auto material = make<EquipData>(id, userModel().getItemCountById(id));
        material->tag = "detail";
        const auto cell = addItemCell(*this, material, { x, kMaterialsY });
        cell->name = "material" + id;
        cell->setScale(kMaterialScale);
        cell->setCountText(msg(kCountText, { material->count, need[id] }),
            material->count < need[id].toInt() ? Config::COLOR_RED : Config::COLOR_WHITE);
        x += kMaterialPitch;
    }
}

void PanelEquipCom::enter_Click()
{
    ModelRole& heroes = model<ModelRole>();
    if (m_slot->state != EquipData::kCanBeMade) {
        // As a side part of PanelEquipInfo, the card is taken away by its host, which also hides
        // the arrow and enables its own button again.
        if (const auto popUp = dynamic_cast<PanelBase*>(parent()))
            popUp->closeNode();
    } else if (!hasMaterials() || !heroes.select) {
        // The materials are counted again at the press, because the state was set when the card
        // was built and does not follow the bag.
        toast(kLackingText);
    } else {
        heroes.dressId.push_back(heroes.clickIndex);
        announce(MainEvent::ROLE_EQUIPUP,
            Value::record({ { "aid", heroes.select->id }, { "eid", m_slot->getEquipId() } }));
        closePanel("PanelEquipInfo");
    }
}
