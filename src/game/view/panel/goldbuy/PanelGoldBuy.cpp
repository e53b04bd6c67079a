/*
 * Shows the day's exchanges as a bar with gift boxes, and the price and gain of the next one.
 * Configured rules and the player's attrs are read into m_tiers, m_allowance and m_count, and the
 * bar, boxes and labels are drawn from these. Presses go out through the command, which calls back
 * into update_count, setBtn, showEffect and showboxEff once the reply has been stored. Two
 * separate conditions, a pending exchange and an opening box, decide together what can be touched.
 */
#include "game/view/panel/goldbuy/PanelGoldBuy.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/goldbuy/CommandGoldBuy.h"
#include "game/view/panel/goldbuy/ServerGoldBuy.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

const bool isRegistered = registerPanel<PanelGoldBuy>("PanelGoldBuy", { .coversInputs = true });

constexpr int kTitleText = 20809, kCostText = 20899, kGainText = 20906, kExchangeText = 20086;
constexpr int kCountText = 30243, kTierText = 30244, kPreviewText = 30283, kGainedText = 60041;
constexpr int kAllUsedText = 21544, kClaimedText = 20894, kTooLowText = 20588;
constexpr int kLimitText = 20556, kLockedLimitText = 20783, kHigherVipQuestion = 30218;
constexpr int kRechargeQuestion = 20482, kNoCoinsText = 20257;
constexpr int kRecharge = 31; // The function's id.
constexpr size_t kMostTiers = 3;

constexpr Point kSize { 613, 340 }, kPicture { kSize.x / 2, -80 };
constexpr double kSink = 70; // The picture above counts for the middle.
constexpr Rect kBar { 54, 112, 470, 26 };
constexpr Rect kBoxArea { -44, -42, 88, 104 }, kBoxLabel { -55, 32, 110, 28 };
constexpr double kBoxY = 118;
constexpr Point kPriceLine { kSize.x / 2, 214 };
constexpr Rect kExchange { 216, 248, 180, 66 }, kCountLine { 404, 264, 190, 34 };
constexpr LabelStyle kWords { .color = Config::COLOR_5D2800 };
constexpr LabelStyle kAmount { .size = 27, .color = Config::COLOR_B31806, .isBold = true };
constexpr double kGainRise = 200, kGainSeconds = 1.5, kOpeningSeconds = 3;

Value rules() { return systemConstant("gold_buy"); }

// The last entry holds for all further exchanges.
int entryFor(const Value& list, int count) { return list[std::min(count, list.size() - 1)].toInt(); }

}

PanelGoldBuy::PanelGoldBuy() = default;
PanelGoldBuy::~PanelGoldBuy() = default;

void PanelGoldBuy::init()
{
    CommandManager::instance().regsiter<CommandGoldBuy, ServerGoldBuy>(*this);
    Place::picture(*this, Config::UI_BM_GOLDBUY, kPicture);
    initPop({ .title = msg(kTitleText), .w = kSize.x, .h = kSize.y });
    setY(y() + kSink);
    // Both reads come before any drawing: share() needs the last tier, and the label, boxes and
    // price need m_count.
    readTiers();
    readCounts();

    m_bar = make<C_Bar>("ui_bg_bar_3_0000", "ui_bg_bar_3_0001");
    m_bar->setPosition(kBar.x, kBar.y);
    addChild(m_bar);
    m_fill = share(m_count);
    m_bar->percent(m_fill);
    m_boxes = Place::group(*this);
    m_priceLine = Place::group(*this);
    m_exchange = Place::button(
        *this, msg(kExchangeText), C_Button::NORMAL1, kExchange, { this, &PanelGoldBuy::exchangePressed });
    m_countLine = Place::label(*this, msg(kCountText, { m_count }), kCountLine,
        { .size = 21, .color = kWords.color, .align = "center" });
    showBoxes();
    showPrice();
    DispatchManager::instance().registerListener(MainEvent::PAY_UPDATE, this, &PanelGoldBuy::readCounts);
}

void PanelGoldBuy::clear()
{
    // Must name the same event, object and method as the registration in init().
    DispatchManager::instance().unregisterListener(MainEvent::PAY_UPDATE, this, &PanelGoldBuy::readCounts);
    if (const auto quests = findModel<ModelTask>()) {
        quests->checkAllTag();
        announce(MainEvent::EVERYTASK_UPDATE);
        announce(MainEvent::UPDATE_USER_GOLD);
    }
    PanelBase::clear();
}

void PanelGoldBuy::readTiers()
{
    for (const auto& [count, gifts] : rules()["reward"].entries())
        m_tiers.push_back({ count.toInt(), gifts });
    // Sorting before the cut keeps the lowest tiers: counts 50, 5, 20 and 10 become 5, 10 and 20.
    // The order also lets share() take the last tier as the full bar.
    std::ranges::sort(m_tiers, {}, &Tier::count);
    m_tiers.resize(std::min(m_tiers.size(), kMostTiers));
}

// Also runs on PAY_UPDATE, so a changed VIP level counts at the next press. It redraws nothing;
// update_count does that.
void PanelGoldBuy::readCounts(const Value&)
{
    const ModelUser& user = userModel();
    // The base number and the VIP extra add up, a missing one counting as 0: 2 and 3 allow 5
    // exchanges.
    m_allowance = numberToInt(
        rules()["init_buy"].toNumber(0) + _gameModel->cfg_Vip[user.vip_Lv]["gold_buy"].toNumber(0));
    m_count = std::max(user.attrs["gold_buy_count"].toInt(), 0);
}

// An exchange passes true because the count has grown. A claim passes false: it changes only the
// boxes, and moving the bar would drop gold again.
void PanelGoldBuy::update_count(bool withBar)
{
    readCounts();
    m_countLine->setText(msg(kCountText, { m_count }));
    showBoxes();
    if (withBar)
        moveBar();
    // Tests the limit of the rules, not m_allowance. A player who has used up his allowance still
    // sees the next price, and exchangePressed explains the limit.
    if (m_count < rules()["buy_max"].toInt()) {
        showPrice();
        return;
    }
    Tools::clearChildren(m_priceLine.get());
    PlacedLine(*m_priceLine, kPriceLine).text(msg(kAllUsedText), kWords).centre();
}

// Only records the wait. Whether the buttons really answer is settled in lock(), so a reply cannot
// free them under an opening box.
void PanelGoldBuy::setBtn(bool touchable)
{
    m_isWaiting = !touchable;
    lock();
}

// Must run after each change of m_opening or m_isWaiting. A pending exchange blocks the exchange
// and close buttons but leaves the boxes open to taps; an opening box blocks all of these.
void PanelGoldBuy::lock()
{
    m_boxes->setTouchable(!m_opening);
    for (const auto& button : { m_exchange, _close })
        button->setTouchable(!m_opening && !m_isWaiting);
}

// Exchanging

void PanelGoldBuy::showPrice()
{
    Tools::clearChildren(m_priceLine.get());
    PlacedLine line(*m_priceLine, kPriceLine);
    line.text(msg(kCostText), kWords).gap(8).icon(Tools::getCostTypeRes("coin")).gap(4);
    // The count of exchanges made is the index of the next one. With prices 10, 20 and 30, a count
    // of 0 costs 10 and a count of 5 is held at index 2, so 30.
    line.text(std::to_string(entryFor(rules()["price"], m_count)), kAmount).gap(28);
    line.text(msg(kGainText), kWords).gap(8).icon(Tools::getCostTypeRes("gold")).gap(4);
    line.text(std::to_string(entryFor(rules()["gift"], m_count)), kAmount).centre();
}

void PanelGoldBuy::exchangePressed()
{
    const ModelUser& user = userModel();
    // The order picks the message: level first, then the allowance, then coins. Only a press that
    // passes all three sends a request.
    if (user.lv < rules()["unlock_lv"].toInt())
        toast(kTooLowText);
    else if (m_count >= m_allowance)
        explainLimit();
    else if (user.coin >= entryFor(rules()["price"], m_count))
        command()->viewDispatch("goldbuy", Value::record({ { "type", 1 } }));
    else if (user.getUnlock(kRecharge))
        offerRecharge(msg(kRechargeQuestion));
    else
        toast(kNoCoinsText);
}

void PanelGoldBuy::explainLimit() const
{
    const bool canRecharge = userModel().getUnlock(kRecharge);
    // The top VIP level is the one with no row after it. Adding in 64 bits keeps the sum from
    // overflowing an int.
    const bool isHighest = _gameModel->cfg_Vip[userModel().vip_Lv + int64_t(1)].isNone();
    if (_gameModel->getIsVip() && m_count < rules()["buy_max"].toInt() && !(canRecharge && isHighest))
        offerRecharge(msg(kHigherVipQuestion));
    else
        toast(canRecharge ? kLimitText : kLockedLimitText);
}

double PanelGoldBuy::share(int count) const
{
    // A double, so the division below keeps its fraction: with a last tier of 20, a count of 5
    // gives 0.25, and 30 is clamped to 1. Without tiers, or with a last count below 1, it divides
    // by 1 instead of by zero.
    const double full = m_tiers.empty() ? 1 : std::max(m_tiers.back().count, 1);
    return std::clamp(count / full, 0.0, 1.0);
}

void PanelGoldBuy::moveBar()
{
    // m_fill takes its new value before the animation starts, because dropGold places the effect
    // by it when the bar arrives.
    const double before = std::exchange(m_fill, share(m_count));
    if (m_fill > before) {
        m_bar->update(m_fill, { this, &PanelGoldBuy::dropGold }, /*delayTime*/ 0);
        return;
    }
    m_bar->percent(m_fill); // Animated, it would run another lap.
    dropGold();
}

void PanelGoldBuy::dropGold()
{
    // The effect sits at the end of the filled part: a fill of 0.25 gives x = 54 + 0.25 * 470 =
    // 171.5, halfway down the bar.
    Place::effect(
        *this, Config::EFFECT_GOLDDROPONE1, { kBar.x + m_fill * kBar.width, kBar.y + kBar.height / 2 });
}

void PanelGoldBuy::showEffect(int gold)
{
    if (gold <= 0)
        return;
    const auto strip = Place::group(*this, { kSize.x / 2, kBar.y });
    // The strip floats over the panel while it fades and must not take taps meant for what lies
    // beneath.
    strip->setTouchable(false);
    Place::picture(*strip, Config::UI_BG_YELLOLINE, {});
    PlacedLine(*strip, {})
        .icon(Tools::getCostTypeRes("gold"))
        .text(msg(kGainedText, { gold }), { .size = 28, .isBold = true, .isOutlined = true })
        .centre();
    // Rising and fading are two tweens of equal length, because only the fade is eased. The fade
    // also removes the strip at its end.
    Tween::to(*strip, kGainSeconds, { { "y", kBar.y - kGainRise } });
    // A raw pointer, so that the callback does not hold a Ref to the very strip it is to dispose
    // of.
    const auto remove = [strip = strip.get()] { strip->removeFromParent(Disposal::Dispose); };
    Tween::to(*strip, kGainSeconds, { { "alpha", 0 } },
        { .easing = "easeIn", .onComplete = { strip.get(), remove } });
}

// Boxes

Point PanelGoldBuy::boxPlace(int count) const { return { kBar.x + share(count) * kBar.width, kBoxY }; }

PanelGoldBuy::BoxState PanelGoldBuy::stateOf(const Tier& tier) const
{
    // Reached is tested first, so a box counts as claimed only if today's count covers it and its
    // count is listed in gold_buy_gift.
    if (m_count < tier.count)
        return BoxState::Ahead;
    return userModel().attrs["gold_buy_gift"].holds(tier.count) ? BoxState::Claimed : BoxState::Reached;
}

void PanelGoldBuy::showBoxes()
{
    // Boxes are rebuilt rather than changed, so picture, glow and state cannot drift apart.
    Tools::clearChildren(m_boxes.get());
    for (const Tier& tier : m_tiers) {
        const BoxState state = stateOf(tier);
        // Taken before this box's group is added, so the number of children is the box's own
        // place: 0, 1, then 2.
        const String variant = Tools::fillString(m_boxes->childCount(), 4);
        const auto box = Place::group(*m_boxes, boxPlace(tier.count));
        if (state == BoxState::Reached) {
            const auto glow = Place::group(*box);
            glow->name = "glow" + std::to_string(tier.count);
            Place::effectFrom(*glow, Config::EFFECT_GOLDBUY_LIGHT);
        }
        Place::picture(*box,
            (state == BoxState::Claimed ? Config::UI_BG_GOLDBUYOPENBOX_ : Config::UI_BG_GOLDBUYBOX_)
                + variant,
            {});
        Place::label(*box, msg(kTierText, { tier.count }), kBoxLabel,
            { .size = 20, .color = kWords.color, .align = "center" });
        // The handler holds its own copy of the tier and asks for the state again when tapped.
        Place::tapArea(*box, kBoxArea, { this, [this, tier] { boxTapped(tier); } })->name
            = "box" + std::to_string(tier.count);
    }
}

void PanelGoldBuy::boxTapped(const Tier& tier)
{
    if (stateOf(tier) == BoxState::Reached) {
        command()->viewDispatch("getreward", Value::record({ { "num", tier.count } }));
        return;
    }
    if (stateOf(tier) == BoxState::Claimed) {
        toast(kClaimedText);
        return;
    }
    // The amount is worked out in a copy, so the tier keeps its pair for the next preview, perhaps
    // at another level. A pair of 100 and 50 at level 20 shows 100 * 20 + 50 = 2050 gold.
    const Value gifts = tier.gifts.copyValues();
    if (const Value gold = gifts["gold"]; gold.isList())
        gifts.set("gold", gold[0].toNumber(0) * userModel().lv + gold[1].toNumber(0));
    announce(MainEvent::SHOW_GIFTS,
        Value::record({ { "title", msg(kPreviewText, { tier.count }) },
            { "data", userModel().getRewards(gifts, /*isSyn*/ false) } }));
}

void PanelGoldBuy::showboxEff(int count)
{
    // One opening at a time: a second call would replace m_opening and leave the first box on the
    // panel.
    if (m_opening)
        return;
    m_opening = Place::group(*this, boxPlace(count));
    Place::effect(*m_opening, "thief_box", {});
    delayedCall(kOpeningSeconds, { this, &PanelGoldBuy::boxOpened }, { .owner = this });
    lock();
}

void PanelGoldBuy::boxOpened()
{
    // m_opening is emptied before lock(), which would otherwise still see an opening box and keep
    // everything blocked.
    Tools::clearDisplayObject(std::exchange(m_opening, nullptr));
    lock();
}
