/*
 * Draws a row of the recharge list and starts a purchase from it. init builds the plate, picture,
 * texts, tap area and button from the row's record. A tap announces PAY_UPDATE_ITEM with the row's
 * order value, and the live rows answer it in highlighted: they store that value in ModelPay and
 * repaint themselves, so the choice moves without the rows knowing each other. The buy button does
 * the same, then sends the product out as a PAY event, after a look at the time left if it is a
 * month card that was bought before.
 */
#include "game/view/panel/pay/ItemPay.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pay/ModelPay.h"
#include "platform/ui/List.h"

namespace {

constexpr int kHotText = 20667, kCoinsText = 30156, kPriceText = 30158, kBuyText = 20098;
constexpr int kFirstBonusText = 35106, kBonusText = 35102;
constexpr int kCardText = 20912, kCardOfferText = 20913, kCardLeftText = 35103;
constexpr int kCardTooEarlyText = 10188, kCardAgainQuestion = 35107;

constexpr int kPrice = 0, kBonus = 1, kFirstBonus = 3, kIcon = 5; // Of a row of the pay table.
constexpr int kCardProduct = 0, kCardDays = 2, kCardMostDays = 3; // Of the constant "mon_card".
constexpr double kDaySeconds = 24 * 60 * 60;

constexpr Point kSize { 570, 112 }, kPicture { 72, 56 };
constexpr Rect kHot { 8, 0, 46, 46 }, kHotLabel { 6, 4, 50, 28 };
constexpr Rect kCoins { 134, 16, 280, 42 }, kDescription { 134, 60, 290, 32 };
constexpr double kLoneCoinsY = 34;
constexpr Rect kPriceLabel { 424, 8, 128, 36 }, kButton { 424, 45, 128, 54 };

// Not above 0 without a card that runs.
double cardSecondsLeft()
{
    // Both times are in milliseconds, hence the division. A missing attribute falls back to now,
    // which gives exactly 0.
    const double now = gameModel().serverTime;
    return (userModel().attrs["mon_card"].toNumber(now) - now) / 1000;
}

String inLargestUnit(double seconds)
{
    return Tools::formatTime(seconds, /*style*/ false, /*isSecond*/ false, /*ceilDay*/ true);
}

void order(const Value& product)
{
    announce(MainEvent::PAY, Value::record({ { "pid", product["id"] }, { "data", product } }));
}

}

ItemPay::ItemPay() = default;
ItemPay::~ItemPay() = default;

double ItemPay::width() const { return kSize.x; }

double ItemPay::height() const { return kSize.y; }

void ItemPay::init()
{
    const Rect whole { 0, 0, kSize.x, kSize.y };
    const String id = data()["id"].toText();
    m_plate = Place::stretched(*this, "ui_bg_pay_0000", whole);
    Place::picture(*this,
        isMonthCard() ? "ui_bg_task_0002" : numbered(Config::UI_BG_COIN_, data()["data"][kIcon]), kPicture);
    if (data()["ishot"]) {
        Place::stretched(*this, "ui_bg_signtitle_0001", kHot);
        Place::label(*this, msg(kHotText), kHotLabel, { .size = 17, .align = "center", .isBold = true });
    }
    addTexts();
    Place::tapArea(*this, whole, { this, &ItemPay::highlight })->name = "product_" + id;
    m_buy = Place::button(*this, msg(kBuyText), C_Button::NORMAL1, kButton, { this, &ItemPay::buyPressed });
    m_buy->name = "buy_" + id;
    showHighlight();
    // Registered last, since highlighted paints m_plate and m_buy and both must exist by then.
    DispatchManager::instance().registerListener(MainEvent::PAY_UPDATE_ITEM, this, &ItemPay::highlighted);
}

void ItemPay::clear()
{
    // Goes before the members are dropped: a choice announced afterwards would make showHighlight
    // use a null plate.
    DispatchManager::instance().unregisterListener(MainEvent::PAY_UPDATE_ITEM, this, &ItemPay::highlighted);
    m_plate = nullptr;
    m_buy = nullptr;
    ItemBase::clear();
}

bool ItemPay::isMonthCard() const { return data()["id"] == systemConstant("mon_card")[kCardProduct]; }

String ItemPay::description() const
{
    if (!gameModel().getIsFirstPayGift())
        return {};
    if (isMonthCard()) {
        const double left = cardSecondsLeft();
        if (left > 0)
            return msg(kCardLeftText, { inLargestUnit(left) });
        const Value daily = gameModel().cfg_EverydayTask["mon_card"]["gift"];
        return msg(kCardOfferText, { daily["coin"], systemConstant("mon_card")[kCardDays] });
    }
    // With 50 in the bonus column and 100 in the first-bonus column, a row whose pay is 0 shows
    // 100 and any other row shows 50. A first bonus of 0 falls back to the ordinary one, and if
    // that is 0 too there is no text.
    const bool isFirst = data()["pay"] == 0;
    const int firstBonus = isFirst ? data()["data"][kFirstBonus].toInt() : 0;
    const int bonus = firstBonus ? firstBonus : data()["data"][kBonus].toInt();
    return bonus ? msg(isFirst ? kFirstBonusText : kBonusText, { bonus }) : String();
}

void ItemPay::addTexts()
{
    const Value price = data()["data"][kPrice];
    const String coins
        = msg(kCoinsText, { gameModel().getMoney(price) }) + (isMonthCard() ? " " + msg(kCardText) : "");
    const auto title
        = Place::label(*this, coins, kCoins, { .size = 28, .color = Config::COLOR_5D2800, .isBold = true });
    // A lone title moves from y 16 to 34. Its box is 42 high, so its middle comes to 55, about
    // half of the row's 112.
    if (const String text = description(); !text.empty())
        Place::label(*this, text, kDescription, { .size = 21, .color = Config::COLOR_B31806 });
    else
        title->setY(kLoneCoinsY);
    Place::label(*this, msg(kPriceText, { price }), kPriceLabel,
        { .color = Config::COLOR_BLACK, .align = "center", .isBold = true });
}

void ItemPay::showHighlight()
{
    const bool isChosen = data()["order"] == model<ModelPay>()._order;
    m_plate->setTexture(Tools::getTexture(isChosen ? "ui_bg_pay_0001" : "ui_bg_pay_0000"), ImageSize::Kept);
    m_buy->skinNineSlice(isChosen ? C_Button::NORMAL2 : C_Button::NORMAL1);
}

void ItemPay::highlighted(const Value& choice)
{
    // The rows that hear the event write the same value, so the order in which they are called
    // does not matter.
    model<ModelPay>()._order = choice["order"].toInt();
    showHighlight();
}

void ItemPay::highlight()
{
    announce(MainEvent::PAY_UPDATE_ITEM, Value::record({ { "order", data()["order"] } }));
}

void ItemPay::buyPressed()
{
    // Letting go of the button at the end of a scroll must not count as a purchase.
    if (ScrollContainer::isScrollingAround(*this))
        return;
    highlight();
    const Value product = data(); // The row may show another one when the question is answered.
    // Zero here means order at once. Otherwise whole days decide: if the constant's limit is 3, a
    // card with 3.9 days left truncates to 3 and gets the question, while one with 4 days left
    // gets the notice.
    const double left = isMonthCard() && product["pay"] == 1 ? cardSecondsLeft() : 0;
    if (left <= 0)
        order(product);
    else if (std::trunc(left / kDaySeconds) > systemConstant("mon_card")[kCardMostDays].toNumber(0))
        showNotice(msg(kCardTooEarlyText));
    else
        showQuestion(
            msg(kCardAgainQuestion, { inLargestUnit(left) }), { owner(), [product] { order(product); } });
}
