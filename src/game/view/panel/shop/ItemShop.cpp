/*
 * Draws one shop card and reports taps on it. The plate, icon and price go into a group that takes
 * no touches and can be greyed as a whole; the name, the sold mark and the tap area lie on the
 * card itself and keep their colours. A tap on bought goods only shows a message, while a tap on
 * others announces their data as an event.
 */
#include "game/view/panel/shop/ItemShop.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/Shrink.h"
#include "game/view/panel/shop/ModelShop.h"

namespace {

constexpr int kBoughtText = 20261;

constexpr Rect kPlate { 0, 0, 288, 162 }, kName { 10, 10, 268, 38 };
constexpr Point kCell { 16, 53 };
constexpr Rect kBar { 116, 96, 156, 40 };
constexpr Rect kPrice { 160, 96, 106, 40 };
constexpr Point kCurrency { 138, 116 }, kTag { 242, 116 };
constexpr double kSaleShift = -2, kSaleWidth = 54; // Of the price, beside the tag.
constexpr uint32_t kNameColor = 0x5D2800, kSaleOutline = 0x00A2FF, kOutline = 0x030205;

}

double ItemShop::width() const { return kPlate.width; }
double ItemShop::height() const { return kPlate.height; }

void ItemShop::init()
{
    const String id = data()["id"].toText();
    const auto goods = Place::group(*this);
    goods->setTouchable(false);
    Place::plate(*goods, "ui_bg_0001", kPlate);
    if (const Ref<Node> cell = Tools::getIcon(*goods, id, data()["count"].toInt()))
        cell->setPosition(kCell.x, kCell.y);
    addPrice(*goods);
    Place::label(
        *this, Tools::getName(id), kName, { .color = kNameColor, .align = "center", .isBold = true });

    if (data()["geted"]) {
        Tools::setGrayColorMatrixFilter(*goods, true);
        Place::picture(*this, Config::UI_BG_SELL, { kPlate.width / 2, kPlate.height / 2 + 10 });
    }
    // Added last, so it lies over everything else on the card.
    Place::tapArea(*this, kPlate, { this, &ItemShop::tapped })->name = "goods" + data()["index"].toText();
}

void ItemShop::addPrice(Container& parent)
{
    Place::stretched(parent, "ui_bg_text1_", kBar);
    Place::picture(parent, Tools::getCostTypeRes(data()["type"].toText()), kCurrency);
    const double sale = data()["sale"].toNumber(1);
    // A missing factor reads as 1, and 0 or less is no sale either, so the tag needs a factor
    // strictly between 0 and 1.
    const bool isOnSale = sale > 0 && sale < 1;
    // On sale the price box runs from 158 to 212, short of the tag at 242.
    const Rect box = isOnSale
        ? Rect { kPrice.x + kSaleShift, kPrice.y + kSaleShift, kSaleWidth, kPrice.height }
        : kPrice;
    const auto price = Place::label(parent, data()["cost"].toText(), box, { .align = "center" });
    price->filterColor(isOnSale ? kSaleOutline : kOutline);
    shrinkTo(*price, box.width);
    if (!isOnSale)
        return;
    // A factor of 0.8 gives 8 and so picture index 7. The clamp catches the ends: 0.97 rounds to
    // 10 and is held at 9, 0.03 rounds to 0 and is raised to 1.
    const int tenths = std::clamp(numberToInt(std::round(sale * 10)), 1, 9);
    Place::picture(parent, numbered(Config::UI_BG_SALEALL_, tenths - 1), kTag);
}

void ItemShop::tapped()
{
    SoundManager::instance().clickSound();
    const Value goods = data();
    if (goods["geted"]) {
        toast(kBoughtText);
        return;
    }
    announce(MainEvent::SHOW_SHOPINFO,
        Value::record({ { "id", goods["id"] }, { "count", goods["count"] }, { "price", goods["cost"] },
            { "priceType", goods["type"] }, { "shopType", model<ModelShop>().type },
            { "index", goods["index"] } }));
}
