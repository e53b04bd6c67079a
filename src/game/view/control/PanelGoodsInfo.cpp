/*
 * Builds a purchase window from the top down. init() takes the goods from the game model, and the
 * description and the offer each start at the y where the part before them ended, so the window's
 * height is known only once they are placed. Heroes who can use the goods get a plate at the left,
 * which needs that height. buy() checks the currency, closes the window and sends the order when
 * that is done.
 */
#include "game/view/control/PanelGoodsInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipConfig.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_ScrollText.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/ui/ScrollContainer.h"

namespace {

const bool isRegistered = registerPanel<PanelGoodsInfo>("PanelGoodsInfo");

constexpr int kOwnedText = 30071, kCountText = 30161, kBuyText = 20337, kUsersText = 21703;

constexpr double kWidth = 430, kMargin = 32, kInner = kWidth - 2 * kMargin, kGap = 10;
constexpr Point kCell { kMargin, 34 };
constexpr Rect kName { 138, 40, 260, 38 }, kOwned { 138, 84, 260, 34 };
constexpr int kLongName = 6;
constexpr double kBoxY = 138, kBoxPadding = 18;
constexpr double kAttributeHeight = 35, kLineHeight = 25, kBoxMore = 40, kMostInfoHeight = 120;
constexpr double kLeastBoxHeight = 90; // For the plate's corners.
constexpr int kMostLines = 4, kLineLetters = 15;
constexpr double kOfferHeight = 56, kFootMargin = 28;
constexpr Point kButton { 190, 60 };
constexpr double kUsersWidth = 140, kUsersTop = 56, kUserStep = 104;
constexpr uint32_t kDarkColor = 0x030205, kInfoColor = 0x5D2800, kGoldColor = 0xE4C97C,
                   kButtonColor = 0xFFCC5E;

// Searches the hero table for the row whose starNeed is this fragment and asks a temporary
// AvatarData of that hero for the number. The first match wins, and no match gives 0.
int fragmentNeed(const String& fragment)
{
    for (const auto& [hero, row] : gameModel().cfg_Avatar.entries())
        if (row["starNeed"] == fragment)
            return make<AvatarData>(Value::record({ { "id", hero } }))->getAvatarFragmentMax(/*isAdd*/ true);
    return 0;
}

// Picks the number that goes into a consumable's description. effect[0] names the use: "sell"
// takes the item's gold, "hor_up" takes position 2 of the row for its quality, and other uses
// carry the number in effect[1].
Value amountOfUse(const EquipConfig& item)
{
    const Value use = item.effect[0];
    if (use == "sell")
        return item.gold;
    if (use == "hor_up")
        return systemConstant("equip_fragment")[item.quality][2];
    return item.effect[1];
}

// What stands in the box; none for equipment, which shows its attributes.
std::optional<String> boxText(const String& id, const EquipConfig& item)
{
    switch (EquipData::getType(id)) {
    case EquipConfig::EQUIP_FRAGMENT:
        return item.desc;
    case EquipConfig::AVATAR_FRAGMENT:
        return Tools::replaceString(item.info, Value::list({ fragmentNeed(id) }));
    case EquipConfig::CONSUMABLES:
        return Tools::replaceString(item.desc, Value::list({ amountOfUse(item) }));
    default:
        return {};
    }
}

}

void PanelGoodsInfo::init()
{
    m_goods = _gameModel->goodsData;
    m_id = m_goods["id"].toText();
    addHead();
    // The content is placed while the height is being worked out, before initPop() runs. Without a
    // config the description ends where it began, at 138, the offer ends at 138 + 56 + 10 + 60 =
    // 264, and the window is 292 high.
    initPop({ .w = kWidth, .h = addOffer(addDescription(kBoxY)) + kFootMargin });
    // The content was added first, so the background must go to the back or it would cover it.
    setChildIndex(*_bg, 0);
    // Comes after initPop(), since addUsers() reads the window's height and shifts its x.
    if (const auto heroes = userModel().getEquipIsCanUseAvatars(m_id); !heroes.empty())
        addUsers(heroes);
}

void PanelGoodsInfo::addHead()
{
    Place::emblem(*this, m_id, kCell);
    const String title = Tools::getName(m_id);
    Place::label(*this, title, kName,
        { .size = Value(title).size() >= kLongName ? 20 : 23, .isBold = true, .isOutlined = true });
    const String owned = msg(kOwnedText, { userModel().getItemCountById(m_id) });
    Place::label(
        *this, Tools::formatColor(owned, Config::COLOR_EQUIPCOUNT, 22), kOwned, { .isMarkup = true });
}

double PanelGoodsInfo::addDescription(double y)
{
    const Ref<EquipConfig> item = EquipData::getConfig(m_id);
    if (!item)
        return y;
    const auto text = boxText(m_id, *item);
    if (text) {
        // Estimates the lines by whole division, plus one: 14 letters give one line and 25 of
        // height, 15 already give two and 50.
        const double textHeight = (Value(*text).size() / kLineLetters + 1) * kLineHeight;
        y = addBox(
            Tools::formatFontColor(*text, kGoldColor, 20), y, textHeight + kBoxMore, textHeight + kGap);
    } else if (const String attributes = Tools::trim(item->getAttrsRole()); !attributes.empty()) {
        // The box stops growing at four lines but the text height does not. Six lines need 210,
        // while the box is 4 * 35 + 36 = 176 high and addBox() shows 158 of them.
        const double lines = static_cast<double>(std::ranges::count(attributes, '\n') + 1);
        y = addBox(Tools::formatColor(attributes, Config::COLOR_EQUIPATTRS, 23), y,
            std::min<double>(lines, kMostLines) * kAttributeHeight + 2 * kBoxPadding,
            lines * kAttributeHeight);
    }
    // The box of a hero fragment already holds the info, and so does a box whose desc equals it,
    // so the info is not repeated below. Equipment has no box text and always goes on to its info.
    const bool isInBox = EquipData::getType(m_id) == EquipConfig::AVATAR_FRAGMENT || item->info == item->desc;
    if (text && isInBox)
        return y;
    const auto info
        = Place::label(*this, item->info, { kMargin + kGap, y, kInner - 2 * kGap, kMostInfoHeight },
            { .size = 18, .color = kInfoColor, .vAlign = "top" });
    // The label reserves 120, but the next part follows the text's real height, so a short info
    // leaves no hole.
    return y + info->textBounds().height + kGap;
}

// Draws the plate and centres the text in it. A single attribute line asks for 35 + 36 = 71, is
// raised to 90, and its 35 of text starts 27.5 below the plate's top. Text too tall for the plate
// gets a field of the plate's height less 18, and is still given its full height.
double PanelGoodsInfo::addBox(const String& markup, double y, double height, double textHeight)
{
    height = std::max(height, kLeastBoxHeight);
    Place::plate(*this, "ui_bg_0004", { kMargin, y, kInner, height });
    const double shown = std::min(textHeight, height - kBoxPadding);
    const auto text = make<C_ScrollText>(numberToInt(kInner - 2 * kBoxPadding), numberToInt(shown));
    text->setPosition(kMargin + kBoxPadding, y + (height - shown) / 2);
    addChild(text);
    text->setVAlign("center");
    text->text(markup, textHeight);
    return y + height + kGap;
}

double PanelGoodsInfo::addOffer(double y)
{
    Place::plate(*this, "ui_bg_0012", { kMargin, y, kInner, kOfferHeight });
    const String count = Tools::formatColor(
        msg(kCountText, { m_goods["count"].toInt() }), Value::list({ kDarkColor, 0xFFFF00 }), 23);
    PlacedLine line(*this, { kWidth / 2, y + kOfferHeight / 2 });
    line.text(count, { .isMarkup = true, .isBold = true }).gap(3 * kGap);
    line.icon(Tools::getCostTypeRes(m_goods["priceType"].toText())).gap(5);
    // The line is centred once all its parts are in, because its width depends on them.
    line.text(m_goods["price"].toText(), { .color = kGoldColor, .isBold = true, .isOutlined = true })
        .centre();

    const Rect button { (kWidth - kButton.x) / 2, y + kOfferHeight + kGap, kButton.x, kButton.y };
    const auto buy
        = Place::button(*this, msg(kBuyText), C_Button::NORMAL1, button, { this, &PanelGoodsInfo::buy });
    buy->setFontColor(kButtonColor);
    // Keeps a double tap from ordering twice.
    ignoreSecondTap(*buy);
    return button.bottom();
}

// The heroes who could make a piece of it and wear that now.
void PanelGoodsInfo::addUsers(const std::vector<Ref<AvatarData>>& heroes)
{
    // The plate lies outside the window, from -150 to -10. Moving the window 75 to the right keeps
    // the two together centred where the window alone was.
    const double left = -kUsersWidth - kGap;
    setX(x() - left / 2);
    Place::plate(*this, "ui_bg_0004", { left, 0, kUsersWidth, height() });
    Place::label(*this, msg(kUsersText), { left, kGap, kUsersWidth, kUsersTop - kGap },
        { .size = 22, .color = kGoldColor, .align = "center" });
    const auto list = make<ScrollContainer>(ItemCell::kSize + kGap, height() - kUsersTop - kBoxPadding);
    list->setHorizontalPolicy(ScrollPolicy::Off);
    list->setPosition(left + (kUsersWidth - list->width()) / 2, kUsersTop);
    addChild(list);
    double y = 0;
    for (const auto& hero : heroes) {
        const auto icon = placeCell<ItemIcon>(*list, Value::owning(hero));
        icon->setPosition(kGap / 2, y);
        y += kUserStep;
    }
}

void PanelGoodsInfo::buy()
{
    if (!userModel().checkCurrency(m_goods["price"].toInt(), m_goods["priceType"].toText()))
        return;
    // The order is made before closing and captured by value, so the callback needs nothing from
    // the panel.
    const Value order = Value::record({ { "index", m_goods["index"] }, { "type", m_goods["shopType"] } });
    ViewManager::instance().closePanel(className(), [order] { announce(MainEvent::SHOP_BUY, order); });
}
