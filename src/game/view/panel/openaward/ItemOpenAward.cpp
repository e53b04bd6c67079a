/*
 * Draws one kind's card and turns a tap on it into an order. init() reads the record prepared by
 * the model and builds by type: a normal kind gets two offers and free-draw lines, a cycle one
 * offer and its bonus, a festival just the picture and divider. From then on timerBegin() advances
 * the card's own clock each second until the draw becomes free. order() checks the tap, asks the
 * model for parameters and announces them for the command to send.
 */
#include "game/view/panel/openaward/ItemOpenAward.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_IconText.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/openaward/Drawn.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "platform/ui/ScrollContainer.h"

namespace {

constexpr int kOneText = 20034, kTenText = 20033, kFreeText = 20032, kCountdownText = 30077;
constexpr int kFirstKindCountText = 30295, kVipText = 30204;

constexpr double kWidth = 570, kHeight = 300, kLeft = -ItemOpenAward::kOverhang;
constexpr double kFrame = 7; // Of the picture.
constexpr Point kHeroWindow { 640, 440 };
constexpr double kHeroSunk = 120; // Below the picture's bottom.
constexpr Point kLogoCorner { 492, 20 }; // Top right.
constexpr double kPoolY = 82;
constexpr Rect kLine { 230, 130, 260, 32 };
constexpr double kButtonY = 170, kButtonWidth = 125, kButtonHeight = 48;
constexpr int kLineSize = 20;
constexpr double kOneX = 230, kTenX = 365, kAloneX = 330;
constexpr double kPriceY = 224, kCoinRise = 5, kBackingMore = 10, kTokenScale = 0.45;
constexpr Point kBonus { 300, 92 };
constexpr double kBonusScale = 0.71, kBonusGap = 6;

// Accepts null, since the lines about free draws exist only on some cards.
template <class T> void setShown(const Ref<T>& part, bool isShown)
{
    if (part)
        part->setVisible(isShown);
}

}

ItemOpenAward::ItemOpenAward() = default;
ItemOpenAward::~ItemOpenAward() = default;

double ItemOpenAward::width() const { return kWidth; }
double ItemOpenAward::height() const { return kHeight; }
// Turns false as soon as the draw is free, which also stops the clock in timerBegin().
bool ItemOpenAward::isWaiting() const { return !m_isFree && ModelOpenAward::hasFreeDraws(kind()); }
int ItemOpenAward::usedCount() const { return ModelOpenAward::usedCount(kind()); }

String ItemOpenAward::get_freeTime(int seconds)
{
    // The clock is negative before the draw is due, so -90 is shown as 90 seconds.
    return msg(kCountdownText, { Tools::formatTime(std::abs(static_cast<double>(seconds))) });
}

Ref<C_IconText> ItemOpenAward::addPrice(Container& parent, const Value& kind, int times)
{
    // The price list holds the single draw first and the ten draws second.
    const String currency = kind["pay_type"].toText(), amount = kind["price"][times == 1 ? 0 : 1].toText();
    const auto price = currency == "I4201" ? make<C_IconText>(Config::UI_BG_WAGER, amount + " ", kTokenScale)
                                           : make<C_IconText>(Tools::getCostTypeRes(currency), amount);
    price->setFontColor(0xFFFFFF);
    parent.addChild(price);
    price->shadowFilter();
    return price;
}

void ItemOpenAward::init()
{
    m_time = data()["time"].toInt();
    m_isFree = data()["isfree"].toBool();
    addChild(
        Tools::getImage(Config::UI_BM_WAGERBG + numberToText(data()["info_index"].toNumber(0) + 1), kLeft));
    const int type = data()["type"].toInt();
    if (type != ModelOpenAward::kFestival)
        showHero();
    const auto divider = Tools::getImage(Config::UI_BG_WAGER_LINE, kLeft);
    divider->setWidth(kWidth);
    // Centres the divider on the picture's inner bottom edge, at y = 300 - 7 = 293.
    divider->setY(kHeight - kFrame - divider->height() / 2);
    addChild(divider);

    if (type == ModelOpenAward::kNormal)
        showNormal();
    else if (type == ModelOpenAward::kCycle)
        showCycle();
}

void ItemOpenAward::clear()
{
    ItemBase::clear();
    // The null buttons matter: timerBegin(), updateFreeBtn() and restOffers() test them to see
    // what the card has.
    m_one = m_ten = {};
    m_countdown = m_free = m_freeCount = nullptr;
}

void ItemOpenAward::showHero()
{
    const Value record = EffectManager::instance().getAttrs("wager_avatar1");
    const Value hero = data()["show_avatar"];
    if (!record.isRecord() || !gameModel().cfg_Avatar[hero])
        return;
    const auto area = Place::group(*this, { kLeft, 0 });
    area->setTouchable(false);
    // The window reaches from y = 300 - 7 - 440 = -147 down to 293. The hero may thus rise above
    // the card but is cut off at the frame below, which hides the part sunk by kHeroSunk.
    area->setClip(make<ClipRect>(kFrame, kHeight - kFrame - kHeroWindow.y, kHeroWindow.x, kHeroWindow.y));
    record.set("id", make<AvatarData>(Value::record({ { "id", hero } }))->bigRes());
    record.set("y", kHeight + kHeroSunk);
    record.set("par", area);
    EffectManager::instance().addEffectOne(record);
}

void ItemOpenAward::showLogo()
{
    if (systemConstant("wager_title_show").toInt() <= 0)
        return;
    const auto logo = Tools::getImage(numbered(Config::UI_BG_OPENLOGO_, data()["info_index"]));
    // Set from the right edge, so logos of different widths all end at x = 492.
    logo->setPosition(kLogoCorner.x - logo->width(), kLogoCorner.y);
    addChild(logo);
}

void ItemOpenAward::showNormal()
{
    showLogo();
    const auto pool = Tools::getImage(numbered(Config::UI_BG_OPENINFO_, data()["info_index"]));
    pool->setPosition(kLogoCorner.x - pool->width(), kPoolY);
    addChild(pool);

    m_one = addOffer(1, kOneX);
    m_ten = addOffer(10, kTenX);
    // Needed besides updateFreeBtn(), which leaves a free card of a kind other than w1 and w2
    // alone. Such a card keeps both buttons and loses just the price of the single draw.
    m_one.price->setVisible(!m_isFree);
    m_one.backing->setVisible(!m_isFree);
    showFreeLines();
    updateFreeBtn();
}

// The lines share one rectangle. The countdown is therefore visible while waiting, and the lines
// about free draws once the draw is free.
void ItemOpenAward::showFreeLines()
{
    const int used = usedCount(), max = maxCount();
    // With a maximum of 3 the countdown appears for 0 to 2 used draws and not for 3, as no further
    // free draw is left to wait for.
    if (isWaiting() && m_time <= 0 && (used == 0 || used < max)) {
        m_countdown = addLine(get_freeTime(m_time));
        m_countdown->setItalic(true);
    }
    if (kind() == "w2") {
        m_free = addLine(msg(kFreeText));
        m_free->setVisible(m_isFree);
    }
    if (max > 0) {
        const int text = kind() == "w1" ? kFirstKindCountText : kFreeText;
        // With 1 of 3 used the text gets 2 and 3. A negative count is taken as 0, so the rest
        // never exceeds the maximum.
        m_freeCount = addLine(used < max ? msg(text, { max - std::max(used, 0), max }) : String());
        m_freeCount->setVisible(m_isFree);
    }
}

Ref<C_TextField> ItemOpenAward::addLine(const String& text)
{
    const auto line = Place::label(*this, text, kLine, { .size = kLineSize, .align = "right" });
    line->shadowFilter(0x030205);
    return line;
}

void ItemOpenAward::showCycle()
{
    showLogo();
    // m_ten stays empty here, which keeps the timer and the free layout off this card.
    m_one = addOffer(1, kAloneX);
    showBonus();
}

// What each draw of the period brings, plus something unknown.
void ItemOpenAward::showBonus()
{
    // Kept so that order() can notice when another period has begun since the card was drawn.
    m_bonus = ModelOpenAward::cycleBonus(kind());
    const std::vector<Drawn> bonus = drawnOf(m_bonus);
    const Ref<Node> cell
        = bonus.empty() ? nullptr : Tools::getIcon(*this, bonus[0].id, bonus[0].num, false, true);
    // Without an icon the plus sign and the unknown item are left out too.
    if (!cell)
        return;
    cell->setScale(kBonusScale);
    cell->setPosition(kBonus.x, kBonus.y);
    const auto plus = Tools::getImage(Config::UI_BG_ADD2, cell->x() + cell->width() + kBonusGap);
    plus->setY(kBonus.y + (cell->height() - plus->height()) / 2);
    addChild(plus);
    const auto unknown
        = Tools::getImage(Config::UI_BG_UNKNOWAF, plus->x() + plus->width() + kBonusGap, kBonus.y);
    unknown->setScale(kBonusScale);
    addChild(unknown);
}

ItemOpenAward::Offer ItemOpenAward::addOffer(int times, double x)
{
    Offer offer;
    offer.button = Place::button(*this, msg(times == 1 ? kOneText : kTenText), Config::UI_BG_UINT,
        { x, kButtonY, kButtonWidth, kButtonHeight }, { this, [this, times] { order(times); } });
    // Gives names such as w1_one and w1_ten.
    offer.button->name = kind() + (times == 1 ? "_one" : "_ten");
    offer.button->setFontColor(0xFFFFFF);
    ignoreSecondTap(*offer.button);

    offer.backing = Tools::getImage(Config::UI_BG_HALF);
    addChild(offer.backing);
    offer.price = addPrice(*this, data(), times);
    // The width must be set before place(), which centres the backing by it.
    offer.backing->setWidth(offer.price->width() + kBackingMore);
    place(offer, x);
    return offer;
}

void ItemOpenAward::place(const Offer& offer, double x) const
{
    // A button at x = 230 has its middle at 292.5, so a price 60 wide starts at 262.5. Prices in
    // coins sit 5 higher, at 219.
    const double middle = x + kButtonWidth / 2, y = kPriceY - (data()["pay_type"] == "coin" ? kCoinRise : 0);
    offer.button->setPosition(x, kButtonY);
    offer.price->setPosition(middle - offer.price->width() / 2, y);
    offer.backing->setPosition(
        middle - offer.backing->width() / 2, y + (offer.price->height() - offer.backing->height()) / 2);
}

void ItemOpenAward::updateFreeBtn()
{
    if (!m_ten.button)
        return;
    // Only w1 and w2 change their layout for a free draw: the single button moves to the middle
    // and the offer of ten disappears.
    if (m_isFree && kind() != "w1" && kind() != "w2")
        return;
    place(m_one, m_isFree ? kAloneX : kOneX);
    m_one.backing->setVisible(!m_isFree);
    m_ten.button->setVisible(!m_isFree);
    m_ten.price->setVisible(!m_isFree);
    m_ten.backing->setVisible(!m_isFree);
}

void ItemOpenAward::timerBegin()
{
    if (!isWaiting() || !m_ten.button)
        return;
    // The clock is advanced on each call, before the model is asked. Both conditions count: the
    // clock may hold the tutorial's wait instead of the real due time, and the model wants the due
    // second to have passed. A countdown reaching 0 therefore can turn free a second later.
    m_isFree = ++m_time >= 0 && ModelOpenAward::isShownFree(kind());
    if (m_countdown)
        m_countdown->setText(get_freeTime(std::min(m_time, 0)));
    setShown(m_countdown, !m_isFree && m_time <= 0);
    setShown(m_freeCount, m_isFree);
    setShown(m_free, m_isFree);
    m_one.price->setVisible(!m_isFree);
    // Runs once per wait, since the next tick already leaves at the top.
    if (m_isFree)
        updateFreeBtn();
}

void ItemOpenAward::restOffers()
{
    for (const Offer* const offer : { &m_one, &m_ten })
        if (offer->button)
            offer->button->rest();
}

void ItemOpenAward::order(int times)
{
    // A finger that drags the list must not buy anything.
    if (ScrollContainer::isScrollingAround(*this))
        return;
    model<ModelOpenAward>().index = data()["index"].toInt();
    const bool isCycle = data()["type"] == ModelOpenAward::kCycle;
    // A locked cycle ends here in any case, with or without the prompt.
    if (isCycle && !data()["iscan"]) {
        if (gameModel().getIsVip())
            offerRecharge(msg(kVipText, { data()["vip_lv"] }));
    } else if (isCycle && !m_bonus.isSame(ModelOpenAward::cycleBonus(kind()))) {
        initUI(); // The next period has begun. First the player sees what it brings.
    } else if (const Value params
        = isCycle ? ModelOpenAward::cycleOrder(kind()) : ModelOpenAward::order(kind(), times)) {
        // Reached only with parameters in hand; they are empty when the player cannot pay, and
        // then nothing is sent.
        announce(times == 1 ? MainEvent::OPENAWARD_ONE : MainEvent::OPENAWARD_TEN, params);
    }
}
