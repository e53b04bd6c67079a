/*
 * Shows an item, a currency or an equipment slot and turns a tap into the action its tag names.
 * The data decides the look in init: a currency picture wins, then the slot with its marks, and
 * anything else is an icon with a count. The selection frame, the count band and the dress wipe
 * are laid on top later and kept in fields, which clear empties before the base class clears. The
 * tag is read afresh at each touch, because a tap on a slot blanks it in the shared record.
 */
#include "game/view/control/ItemEquip.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Shrink.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/sign/ModelSign.h"
#include "platform/display/Image.h"
#include "platform/display/Tween.h"
#include "platform/ui/List.h"

namespace {

constexpr double kMiddle = ItemCell::kSize / 2;
constexpr double kCountHeight = 30, kCountMargin = 8, kBandMargin = 5;
constexpr int kCountSize = 25, kFullSizeDigits = 6; // More digits are written smaller.
constexpr double kFrameSize = 96;
constexpr double kMarkerX = 15, kMarkerY = 25;
constexpr double kDressSeconds = 1, kDressLightY = 45;

const char* const kSlot = "role";
const char* const kCheckIn = "show_sign_description";

Ref<Texture> pictureOf(const EquipData* item)
{
    // A missing record or one without a config gets the placeholder picture, so callers pass null
    // freely.
    return Tools::getTexture(item && item->config ? item->config->res : Config::UI_BG_UNKNOWN);
}

}

ItemEquip::ItemEquip() = default;
ItemEquip::~ItemEquip() = default;

EquipData* ItemEquip::item() const { return data().as<EquipData>(); }

String ItemEquip::id() const { return item() ? item()->id : data()["id"].toText(); }

String ItemEquip::tag() const { return (item() ? item()->tag : data()["tag"]).toText(); }

// Building

void ItemEquip::init()
{
    const String currency = Tools::getCostTypeRes(id(), false);
    // A currency is never a slot, whatever its tag says.
    const bool isSlot = currency.empty() && tag() == kSlot;
    m_icon = make<Image>(currency.empty() ? pictureOf(item()) : Tools::getTexture(currency));
    // Plain items are forced to the cell's size, while currency and slot pictures keep their own.
    if (currency.empty() && !isSlot) {
        m_icon->setWidth(kSize);
        m_icon->setHeight(kSize);
    }
    addChild(m_icon);
    on(TouchEvent::kType, this, &ItemEquip::onTouch);
    // The slot's marks need a full record, so data with the slot tag has to be an EquipData.
    if (isSlot)
        addSlotMarks(*item());
    else
        addCount(item() ? item()->count : data()["count"].toInt());
}

void ItemEquip::addCount(int count)
{
    const String text = std::to_string(count);
    const int digits = static_cast<int>(text.size());
    // Keeps long numbers about as wide as six full-size digits: 8 digits give 25 * 6 / 8 = 18, and
    // 7 give 21 in whole numbers. A minus sign counts as a digit.
    const int size = digits > kFullSizeDigits ? kCountSize * kFullSizeDigits / digits : kCountSize;
    m_count = make<C_TextField>(text, kSize, kCountHeight, size, 0xFFFFFF, item() ? "right" : "left");
    m_count->filterColor();
    // A single piece shows no number, except for "vip_lv", where a 1 has to be readable too.
    m_count->setVisible(text != "1" || id() == "vip_lv");
    addChild(m_count);
}

void ItemEquip::addSlotMarks(const EquipData& slot)
{
    EffectManager& effects = EffectManager::instance();
    // A slot in another state gets no marker, and setStateVisible then does nothing.
    if (slot.state == EquipData::kCanBeMade || slot.state == EquipData::kLacksMaterials) {
        const bool isReady = slot.state == EquipData::kCanBeMade;
        m_state = effects.addEffectOne(Value::record(
            { { "id", "up" }, { "rid", "ui" }, { "loop", -1 }, { "act", isReady ? "move" : "stand" },
                { "m", isReady ? "normal|0,1,0" : "normal" }, { "par", this } }));
        if (m_state) {
            m_state->name = "marker";
            m_state->setPosition(kSize - m_state->width() + kMarkerX, kMarkerY);
        }
    }
    const Value glow = effects.getAttrs(slot.getEquipDragonEffect());
    if (!glow.isRecord())
        return;
    glow.set("x", kMiddle);
    glow.set("y", kMiddle);
    glow.set("par", this);
    effects.addEffectOne(glow);
}

void ItemEquip::layout()
{
    // The field is kSize wide and right-aligned, so its text ends 8 before the picture's right
    // edge: a picture of 92 by 92 gives x = 92 - 92 - 8 = -8 and y = 92 - 30 = 62. A plain
    // record's count is left-aligned and isn't moved.
    if (m_count && item())
        m_count->setPosition(m_icon->width() - kSize - kCountMargin, m_icon->height() - kCountHeight);
}

void ItemEquip::clear()
{
    // Comes first because it stops the tween that would call back into this cell, and makes the
    // cell touchable again.
    endDress();
    Tools::clearChildren(this); // Effects would fade first.
    m_icon = m_band = m_frame = nullptr;
    m_count = nullptr;
    m_state = nullptr;
    ItemCell::clear();
}

// Touches

void ItemEquip::onTouch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this);
    if (!touch || touch->phase == TouchPhase::Hover)
        return;
    // While the list scrolls, a release is no tap, and an open tooltip is closed at once.
    if (owner() && owner()->isScrolling()) {
        endDescription();
        return;
    }
    notePress(*touch);
    // A cell that describes has no tap action. For the others a release inside the cell is enough,
    // but a check-in cell also demands that the finger stayed near its starting point.
    if (tag() == "show_description")
        describe(*touch);
    else if (touch->phase == TouchPhase::Ended && !touch->isBrokenOff && isInside(*touch)
        && (tag() != kCheckIn || isTap()))
        tapped();
}

void ItemEquip::tapped()
{
    const Ref<Node> self(this); // A listener may rebuild the list.
    const String action = tag();
    // Held by a reference of its own, so the record outlives a change of this cell's data during
    // the calls below.
    const Ref<EquipData> record(item());
    if (action == kCheckIn) {
        model<ModelSign>().current_giftData = Value::record({ { "id", id() },
            { "count", record ? record->count : data()["count"].toInt() }, { "issign", false } });
        // The actions below need a full record; a plain one can only be used for check-in.
        showPanel("PanelSignData");
    } else if (!record) {
        return;
    } else if (action == "bag") {
        model<ModelBag>().type = 0;
        model<ModelBag>().select = record;
        // The frame goes on before the event, since a listener may replace this cell.
        setSelect(true);
        announce(MainEvent::BAG_SHOW_BAGINFO, Value::record({ { "item", this } }));
    } else if (action == kSlot) {
        model<ModelBag>().type = 1;
        model<ModelBag>().select = record;
        // tag() reads this very field, so with a blank tag further taps match no action.
        record->tag = {}; // Until the pop-up closes.
        model<ModelRole>().clickIndex = index();
        showPanel("PanelEquipInfo");
    } else if (action == "detail") {
        announce(
            MainEvent::EQUIP_DETAIL_SHOW, Value::record({ { "fragmentId", record->id }, { "type", 1 } }));
    }
}

// Looks

void ItemEquip::setSelect(bool isSelected)
{
    SoundManager::instance().playSound(Config::SOUND_GET_CAD10);
    // The old frame is removed even when the cell is selected again, so frames don't pile up.
    Tools::clearDisplayObject(std::exchange(m_frame, nullptr));
    if (!isSelected)
        return;
    m_frame = Tools::getImage(Config::UI_BG_EQUIPSEL, kMiddle, kMiddle, true);
    m_frame->setWidth(kFrameSize);
    m_frame->setHeight(kFrameSize);
    addChild(m_frame);
}

void ItemEquip::countVisible(bool isVisible)
{
    if (m_count)
        m_count->setVisible(isVisible);
}

void ItemEquip::setCountText(const String& text, uint32_t color)
{
    if (!m_count)
        return;
    // Made at the first call and kept for later ones, which change just the text.
    if (!m_band) {
        m_band = Tools::getImage(Config::UI_BG_EQUIPCOUNTBG);
        m_band->setY(kSize - m_band->height());
        addChild(m_band);
    }
    m_count->setText(text);
    // Back to full size before shrinking; otherwise a short text after a long one would stay
    // small.
    m_count->setFontSize(kCountSize);
    shrinkTo(*m_count, kSize);
    m_count->setFontColor(color);
    m_count->setHAlign("center");
    m_count->setPosition(0, kSize - kCountHeight - kBandMargin);
    m_count->setVisible(true);
    addChild(m_count); // In front of the band.
}

void ItemEquip::setStateVisible(bool isVisible)
{
    if (m_state)
        m_state->setVisible(isVisible);
}

// Putting a new piece on

void ItemEquip::showDress()
{
    // Ends a wipe that is still running, so there is one old picture and one tween at a time.
    endDress();
    if (!item())
        return;
    // Touches stay off until endDress, which the tween's end, clear or another showDress reaches.
    setTouchable(false);
    const auto before = make<EquipData>(item()->getEquipBeforeId(), 1);
    m_before = make<Container>();
    m_before->addChild(make<Image>(pictureOf(before.get())));
    const auto clip = make<ClipRect>(0, 0, kSize, kSize);
    m_before->setClip(clip);
    addChild(m_before);

    const Value light = EffectManager::instance().getAttrs(Config::EFFECT_ROLEEQUIP);
    if (light.isRecord()) {
        light.set("loop", -1);
        light.set("x", kMiddle);
        light.set("y", kDressLightY);
        light.set("par", this);
        m_dressLight = EffectManager::instance().addEffectOne(light);
    }
    // The clip keeps its size and slides off diagonally, uncovering the new picture from the top
    // left. At x = y = 46 a quarter of the old one is left, at the lower right.
    Tween::to(*clip, kDressSeconds, { { "x", kSize }, { "y", kSize } },
        { .onComplete = { this, &ItemEquip::endDress } });
}

void ItemEquip::endDress()
{
    // Emptying the field first makes a second call harmless: without a running wipe nothing is
    // touched, not even the touchable state.
    const Ref<Container> before = std::exchange(m_before, nullptr);
    if (!before)
        return;
    removeTweensOf(*before->clip());
    Tools::clearDisplayObject(before, std::exchange(m_dressLight, nullptr));
    setTouchable(true);
}
