/*
 * Lets the player choose how many of one stack to sell, shows the gold this brings and announces
 * the sale. The id, unit price and held count are copied from the selected item while the panel is
 * built, so later steps read those members and not the selection. The steppers and the maximum
 * button both go through setCount, which redraws the amount and the total together. Confirming
 * sends the last count set and closes the panel.
 */
#include "game/view/panel/bag/PanelBagSell.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipConfig.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/Shrink.h"
#include "game/view/control/Tap.h"
#include "game/view/panel/bag/ModelBag.h"
#include "platform/display/Touch.h"

namespace {

const bool isRegistered = registerPanel<PanelBagSell>("PanelBagSell");

constexpr int kOwnedText = 30013, kPriceText = 20253, kCountText = 30014, kMaxText = 20090;
constexpr int kTotalText = 20254, kConfirmText = 20092;

constexpr Point kSize { 400, 410 }, kIcon { 34, 32 };
constexpr Rect kName { 140, 36, 230, 40 }, kOwned { 140, 82, 230, 34 }, kRule { 20, 130, 360, 8 };
constexpr Point kPrice { 36, 160 }, kTotal { 36, 296 };
constexpr Rect kCountLabel { 36, 182, 120, 30 };
constexpr Rect kLess { 34, 216, 58, 54 }, kCount { 96, 218, 126, 50 }, kMore { 226, 216, 58, 54 };
constexpr Rect kMax { 290, 216, 78, 54 }, kConfirm { 115, 324, 170, 60 };
constexpr double kCountMargin = 12;
constexpr int kSignSize = 32;
constexpr LabelStyle kPlain { .size = 23, .color = Config::COLOR_BLACK };

void addGold(Container& parent, Point start, int caption, double amount)
{
    PlacedLine(parent, start)
        .text(msg(caption), kPlain)
        .gap(12)
        .icon(Tools::getCostTypeRes("gold"), 0.8)
        .gap(6)
        .text(numberToText(amount), { .size = kPlain.size, .color = Config::COLOR_982E0A });
}

}

void PanelBagSell::init()
{
    initPop({ .w = kSize.x, .h = kSize.y });
    const Ref<EquipData> item = model<ModelBag>().select;
    // Without an item or its config the popup gets no counter and no buttons of its own, so
    // m_amounts stays null and nothing here can reach setCount.
    if (!item || !item->config)
        return;
    m_itemId = item->id;
    m_price = item->config->gold;
    // At least one is held, whatever the item reports, so the range from 1 to m_held is never
    // empty.
    m_held = std::max(item->count, 1);

    Place::emblem(*this, m_itemId, kIcon);
    Place::label(*this, item->config->name, kName, { .color = Config::COLOR_5D2800, .isBold = true });
    Place::label(*this,
        Tools::formatColor(msg(kOwnedText, { m_held }), Config::COLOR_EQUIPCOUNT, kPlain.size), kOwned,
        { .isMarkup = true });
    Place::stretched(*this, Config::UI_BG_SELLLINE, kRule);
    addGold(*this, kPrice, kPriceText, m_price);
    addCounter();
    Place::button(*this, msg(kConfirmText), C_Button::NORMAL1, kConfirm, { this, &PanelBagSell::confirm });
}

void PanelBagSell::clear()
{
    // The repeating step captures this panel, so it has to stop before the base class clears up.
    m_hold.stop();
    PanelBase::clear();
}

void PanelBagSell::addCounter()
{
    Place::label(*this, msg(kCountText), kCountLabel, kPlain);
    Place::plate(*this, "ui_bg_0002", kCount);
    addStepper("-", -1, kLess);
    addStepper("+", 1, kMore);
    Place::button(*this, msg(kMaxText), C_Button::SMALL1, kMax, { this, [this] { setCount(m_held); } });
    // Has to exist before setCount, which empties this group and draws into it.
    m_amounts = Place::group(*this);
    setCount(1);
}

// Buttons rest after a tap, and these must not.
void PanelBagSell::addStepper(const char* sign, int step, const Rect& box)
{
    const auto button = Place::button(*this, sign, C_Button::SMALL1, box, {});
    button->setFontSize(kSignSize);
    button->setFontBold(true);
    button->on(TouchEvent::kType, { this, [this, step](Event& event) { stepperTouched(event, step); } });
}

// Began starts the repeat, and Ended takes a single step only if the repeat has taken none. A
// quick tap at 1 therefore gives 2, while a hold that repeated three times gives 4 and adds
// nothing on lifting.
void PanelBagSell::stepperTouched(Event& event, int step)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*refCast<Node>(event.currentTarget));
    if (!touch || touch->phase == TouchPhase::Hover)
        return;
    const auto canStep = [this, step] { return step > 0 ? m_count < m_held : m_count > 1; };
    const auto takeStep = [this, step, canStep] {
        // Marked before the limit is checked, so a hold that has run into the limit still counts
        // as repeated.
        m_hasRepeated = true;
        if (canStep())
            setCount(m_count + step);
    };
    if (touch->phase == TouchPhase::Began) {
        m_pressedAt = touch->global;
        m_hasRepeated = false;
        // At a limit no repeat starts. The step on lifting checks again, so the count stays
        // between 1 and m_held.
        if (canStep())
            m_hold.start(takeStep);
    } else if (touch->phase == TouchPhase::Ended) {
        m_hold.stop();
        if (!m_hasRepeated && !touch->isBrokenOff)
            takeStep();
    } else if (!isWithinTap(touch->global, m_pressedAt)) {
        // Only Began starts the repeat, so a finger that slides away ends it for the rest of this
        // press.
        m_hold.stop();
    }
}

void PanelBagSell::setCount(int count)
{
    m_count = count;
    m_amounts->removeChildren(Disposal::Dispose);
    const uint32_t color = count < m_held ? Config::COLOR_WHITE : Config::COLOR_YELLOW;
    const String held = std::to_string(m_held);
    // Measured on the widest text the counter can show, so the size stays the same while the count
    // changes: with 120 held, "120/120" is fitted even when "1/120" is drawn.
    const int size = fittingSize(held + "/" + held, kPlain.size, kCount.width - 2 * kCountMargin);
    const String text = Tools::formatFontColor(std::to_string(count), color, size)
        + Tools::formatFontColor("/" + held, Config::COLOR_YELLOW, size);
    Place::label(*m_amounts, text, kCount, { .align = "center", .isMarkup = true });
    // Widened before multiplying, so a large stack at a high price can't overflow an int.
    addGold(*m_amounts, kTotal, kTotalText, static_cast<double>(count) * m_price);
}

void PanelBagSell::confirm()
{
    announce(MainEvent::SELL_ITEM, Value::record({ { "items", Value::record({ { m_itemId, m_count } }) } }));
    closePanel(className());
}
