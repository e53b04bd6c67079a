/*
 * Builds a bar of boxes that show the player's amounts and keeps them current. The type picks the
 * kinds, and init() builds a box for each into m_boxes, then registers two events and a timer tick
 * that refresh them. Kinds the bar lacks have null pointers in m_boxes, and the updates skip them.
 * Taps on a box or its button meet in open(), which announces the request, while the energy box
 * shows a description as long as it is held. clear() must undo the registrations of init().
 */
#include "game/view/control/PanelTopIcon.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/EffectManager.h"
#include "game/manager/TimeManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Shrink.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"
#include "platform/display/Stage.h"

namespace {

constexpr double kBoxWidth = 165, kBoxHeight = 40;
constexpr Rect kBoxGrid { 65, 25, 5, 5 };
constexpr double kIconMargin = 20; // From the middle of the icon to the box's right edge.
constexpr double kAddX = 5, kAddY = 4;
constexpr double kEnergyY = 2, kEnergyIconY = 1;
constexpr double kAmountWidth = 88; // Between the button and the icon.
constexpr int kAmountSize = 20, kEnergySize = 21, kEnergyLineMax = 20;
constexpr double kWagerScale = 0.5;

constexpr int kGoldExchange = 38, kRecharge = 31; // Features
constexpr int kEnergyText = 30117, kEnergyFullText = 30254;
constexpr int kExtraEnergyCap = 6; // Its place in "energy_config".
const char* const kWagerItem = "I4201";
constexpr std::string_view kTooltip = "PanelDescription";

// Counts the bars to give each its own tick name. With a shared name, clearing one bar could stop
// the tick of another.
int barsMade = 0;

void setAmount(C_TextField& label, int amount)
{
    label.setText(std::to_string(amount));
    // Back to full size first, since shrinkTo() may have made the font smaller for a longer number
    // before.
    label.setFontSize(kAmountSize);
    shrinkTo(label, kAmountWidth);
}

}

PanelTopIcon::PanelTopIcon(int type, double gap)
    : m_type(type)
    , m_gap(gap)
    , m_tickName(String(TIMETICK) + "_" + std::to_string(++barsMade))
{
}

// The type is an index into the table, and each row gives the boxes from left to right: type 0 has
// three, type 7 ends with the wager. A type outside the table gives a bar without boxes. The lists
// are static, so the returned reference stays valid.
const std::vector<PanelTopIcon::Kind>& PanelTopIcon::kindsOf(int type)
{
    static const std::vector<std::vector<Kind>> kKinds { { Gold, Coin, Energy }, { Gold }, { Coin },
        { Energy }, { Gold, Coin }, { Gold, Energy }, { Coin, Energy }, { Gold, Coin, Wager } };
    static const std::vector<Kind> kNone;
    return type >= 0 && type < static_cast<int>(kKinds.size()) ? kKinds[type] : kNone;
}

void PanelTopIcon::init()
{
    // With a gap of 10 the boxes stand at 10, 185 and 360.
    double x = m_gap;
    for (const Kind kind : kindsOf(m_type)) {
        build(kind, x);
        x += kBoxWidth + m_gap;
    }
    DispatchManager::instance().registerListener(MainEvent::UPDATE_HEAD, this, &PanelTopIcon::UPDATE_HEAD);
    DispatchManager::instance().registerListener(MainEvent::UPDATE_LVUP, this, &PanelTopIcon::UPDATE_LVUP);
    TimeManager::instance().registerTick(m_tickName, { this, &PanelTopIcon::tick });
}

void PanelTopIcon::clear()
{
    TimeManager::instance().unregister(m_tickName);
    DispatchManager::instance().unregisterListener(MainEvent::UPDATE_HEAD, this, &PanelTopIcon::UPDATE_HEAD);
    DispatchManager::instance().unregisterListener(MainEvent::UPDATE_LVUP, this, &PanelTopIcon::UPDATE_LVUP);
    Component::clear();
    // Resets the text pointers and pulse flags, so that an update called after this finds no box
    // and does nothing.
    m_boxes = {};
}

// Boxes

void PanelTopIcon::build(Kind kind, double x)
{
    Box& box = m_boxes[kind];
    box.node = make<Container>();
    box.node->setX(x);
    const auto ground = Tools::getNineSliceImage("ui_bg_uint", kBoxGrid);
    ground->setWidth(kBoxWidth);
    ground->setHeight(kBoxHeight);
    ground->setTouchable(true);
    box.node->addChild(ground);
    // Energy has its own handler because pressing its box explains it and opens no offer. The
    // wager's ground gets none.
    if (kind == Energy)
        ground->on(TouchEvent::kType, this, &PanelTopIcon::onEnergyTouch);
    else if (kind != Wager)
        ground->on(TouchEvent::kType, { this, [this, kind](Event& event) { onBoxTouch(kind, event); } });

    if (kind == Energy) {
        // Energy needs the markup field, as updateEn() colours its parts; the others show a bare
        // number.
        box.text = make<C_HtmlText>(
            "", kBoxWidth, kBoxHeight - 2 * kEnergyY, kEnergySize, 0xFFFFFF, "center", "center");
        box.text->setY(kEnergyY);
    } else {
        box.text = make<C_TextField>("", kBoxWidth, kBoxHeight, kAmountSize, 0xFFFFFF, "center", "center");
    }
    box.text->filterColor();

    if (kind == Wager) {
        addWager(*box.node);
    } else {
        // The image's number is the value of the kind, so reordering the kinds would swap the
        // icons.
        const auto icon = Tools::getImage(numbered("ui_bg_icon_", static_cast<int>(kind)));
        // Puts the icon's middle at 165 - 20 = 145 whatever its width: an icon of 40 starts at
        // 125.
        icon->setPosition(kBoxWidth - icon->width() / 2 - kIconMargin, kind == Energy ? kEnergyIconY : 0);
        box.node->addChild(icon);
    }
    box.node->addChild(box.text);

    if (kind != Wager) {
        box.add = Tools::getButton("", "ui_bg_add");
        box.add->name = kind == Gold ? "add_gold" : kind == Coin ? "add_coin" : "add_energy";
        box.add->setPosition(kAddX, kAddY);
        box.add->setVisible(
            kind == Energy || userModel().getUnlock(kind == Gold ? kGoldExchange : kRecharge));
        box.add->on("triggered", { this, [this, kind](Event&) { open(kind); } });
        box.node->addChild(box.add);
    }
    addChild(box.node);

    // Gold and coin are set directly and not through showAmount(), so a new box does not pulse.
    switch (kind) {
    case Gold:
        return setAmount(*box.text, userModel().gold);
    case Coin:
        return setAmount(*box.text, userModel().coin);
    case Energy:
        return updateEn();
    case Wager:
        return updateWager();
    }
}

void PanelTopIcon::addWager(Container& box)
{
    const auto item = EquipData::getConfig(kWagerItem);
    // The cell gets a record made for it here, with only the info taken from the item's config.
    // Without a config the info is an empty String.
    const auto cell = placeCell<ItemEquip>(box,
        Value::record({ { "id", "wager" }, { "count", 1 }, { "res", "ui_bg_wager" },
            { "info", item ? item->info : String() }, { "tag", "show_description" } }));
    cell->setScale(kWagerScale);
    cell->setX(kBoxWidth - cell->width() / 2 - kIconMargin);
}

// What they show

void PanelTopIcon::showAmount(Kind kind, int amount)
{
    Box& box = m_boxes[kind];
    if (!box.text)
        return;
    // Compared before setAmount() replaces the old text. The flag keeps a second change from
    // starting another effect on the same label while one runs; the number itself is still
    // updated.
    if (box.text->text() != std::to_string(amount) && !box.isPulsing) {
        box.isPulsing = true;
        EffectManager::instance().showEffect(
            *box.text, { this, [this, kind] { m_boxes[kind].isPulsing = false; } });
    }
    setAmount(*box.text, amount);
}

void PanelTopIcon::updateGold() { showAmount(Gold, userModel().gold); }
void PanelTopIcon::updateCoin() { showAmount(Coin, userModel().coin); }

void PanelTopIcon::updateEn()
{
    if (!m_boxes[Energy].text)
        return;
    const int energy = userModel().getEnergy(), usual = userModel().getEnergyMax();
    const Value config = systemConstant("energy_config");
    // From the cap in the config upwards, the full text is added to the number.
    const bool isFull = energy >= config[kExtraEnergyCap].toNumber(0);
    const Value shown = isFull ? Value(std::to_string(energy) + msg(kEnergyFullText)) : Value(energy);
    // With a usual maximum of 100, an energy of 100 is still white and 101 takes the other
    // colours.
    const Value colors = energy <= usual ? Value::list({ 0xFFFFFF, 0xFFFFFF }) : Value(Config::COLOR_ENERGY);
    m_boxes[Energy].text->setText(
        Tools::formatColor(msg(kEnergyText, { shown, usual }), colors, kEnergySize, kEnergyLineMax));
}

void PanelTopIcon::updateWager()
{
    if (m_boxes[Wager].text)
        setAmount(*m_boxes[Wager].text, userModel().getItemCountById(kWagerItem));
}

void PanelTopIcon::UPDATE_HEAD(const Value&)
{
    updateCoin();
    updateGold();
    updateEn();
    updateWager();
}

void PanelTopIcon::UPDATE_LVUP(const Value&)
{
    // Repeats the check made in build(), so the gold button appears when its feature unlocks while
    // the bar is up.
    if (m_boxes[Gold].add)
        m_boxes[Gold].add->setVisible(userModel().getUnlock(kGoldExchange));
}

// Energy is asked for on each tick, so a change shows without any event.
void PanelTopIcon::tick(int) { updateEn(); }

// Taps

void PanelTopIcon::open(Kind kind)
{
    // No request goes out while the horcrux model reports a running effect.
    if (model<ModelHorcrux>().isEffecting)
        return;
    if (kind == Energy)
        announce(MainEvent::BREAK_ENERGY);
    else if (kind == Gold && userModel().getUnlock(kGoldExchange))
        announce(MainEvent::BREAK_GOLD);
    else if (kind == Coin && userModel().getUnlock(kRecharge))
        announce(MainEvent::BREAK_PAY);
}

bool PanelTopIcon::isOver(const Touch& touch) const
{
    // Tests the whole bar in stage coordinates, not one box, so a finger that slides to the
    // neighbouring box still counts as over. Off the stage, or when the touch was broken off, the
    // answer is false.
    return stage() && !touch.isBrokenOff && bounds(stage()).contains(touch.global);
}

// Acts on release, so sliding off the bar before lifting the finger cancels the tap.
void PanelTopIcon::onBoxTouch(Kind kind, Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_boxes[kind].node, TouchPhase::Ended);
    if (touch && isOver(*touch))
        open(kind);
}

void PanelTopIcon::onEnergyTouch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_boxes[Energy].node);
    if (!touch)
        return;
    if (touch->phase == TouchPhase::Began) {
        ModelBag& bag = model<ModelBag>();
        // What to describe and where goes into the bag model before the panel is opened.
        bag.description = Value::record({ { "id", "energy" } });
        bag.descPoint = touch->global;
        m_showsDescription = true;
        showPanel(kTooltip);
    } else if (m_showsDescription && (touch->phase == TouchPhase::Ended || !isOver(*touch))) {
        m_showsDescription = false;
        closePanel(kTooltip);
    }
}
