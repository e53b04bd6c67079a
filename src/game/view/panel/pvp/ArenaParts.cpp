/*
 * Draws the pieces that present an arena player, each from the player's record into a parent given
 * by the caller, and keeps no state between calls. Beside them stand the lookup of the user's own
 * arena line-up and the question before buying more attempts. addNumber() differs in that it
 * extends a line the caller has begun.
 */
#include "game/view/panel/pvp/ArenaParts.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemHead.h"
#include "game/view/control/Place.h"
#include "game/view/control/Strip.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr int kBuyTitle = 20631, kBuyQuestion = 30225, kPowerText = 30213;
constexpr int kNameSize = 20, kShortName = 6, kLongestName = 16;
constexpr double kNameCap = 20, kNameMargin = 8, kVipScale = 0.62, kVipGap = 3;
constexpr Point kLevelSize { 76, 26 };
constexpr int kLevelFont = 18, kPowerFont = 20, kNumberFont = 30;
constexpr Point kNumberBox { 300, 60 };

}

Value ArenaParts::seats()
{
    // The arena's line-up is stored like that of any combat, under the id that "pvp_config" names.
    return userModel().getCombatById(systemConstant("pvp_config")["cid"].toText())["team_line"];
}

void ArenaParts::askToBuy(Callback<void()> onYes)
{
    const String question = msg(kBuyQuestion,
        { systemConstant("pvp_config")["buy_coin"], userModel().attrs["pvp_buy_count"].toInt() });
    // Only the first button carries the callback, so the second one buys nothing.
    ViewManager::instance().showAlert(
        msg(kBuyTitle), question, Value::list({ alertButton(std::move(onYes)), alertButton() }));
}

void ArenaParts::addName(Container& parent, const Value& player, const Rect& box, int smallSize)
{
    placeStrip(parent, Config::UI_BG_NAME, kNameCap, box)->setHeight(box.height);

    const String name = cutUnits(player["name"].toText(), 0, kLongestName);
    PlacedLine line(parent, { box.x + box.width / 2, box.y + box.height / 2 });
    // The length is taken after the cut. Names of up to 6 get the normal size, longer ones the
    // caller's smaller size.
    line.text(name, { .size = Tools::getStringLength(name) <= kShortName ? kNameSize : smallSize });
    const int vip = player["vip_lv"].toInt();
    // The badge needs three things: VIP switched on in the game, a level above 0 and an icon for
    // that level.
    if (const auto icon = gameModel().getIsVip() && vip > 0 ? Tools::getVipIcon(vip) : nullptr)
        line.gap(kVipGap).icon(icon->shownTexture(), kVipScale);
    // Measured once the badge is in, so name and badge shrink together. A box 120 wide leaves room
    // for 104, and a line of 130 is scaled to 0.8. Shorter lines are never enlarged.
    if (const double room = box.width - 2 * kNameMargin; line.width() > room)
        line.node()->setScale(room / line.width());
    // Centred last, when text, badge and scale are settled.
    line.centre();
}

void ArenaParts::addLevel(Container& parent, const Value& player, Point middle)
{
    // The point given is the centre: a middle of (100, 50) puts the top left corner at (62, 37).
    const Rect box { middle.x - kLevelSize.x / 2, middle.y - kLevelSize.y / 2, kLevelSize.x, kLevelSize.y };
    Place::stretched(parent, Config::UI_BG_LEVEL, box);
    Place::label(
        parent, "Lv." + numberToText(player["lv"].toInt()), box, { .size = kLevelFont, .align = "center" });
}

void ArenaParts::addPower(Container& parent, const Value& player, const Rect& box, std::string_view align)
{
    const String text = Tools::formatColor(msg(kPowerText, { player["power"].toInt() }),
        ColorSet { Config::COLOR_BLACK, Config::COLOR_5D2800 }, kPowerFont);
    // formatColor() returns text with markup, which the label would otherwise show as plain
    // characters.
    Place::label(parent, text, box, { .size = kPowerFont, .align = align, .isMarkup = true });
}

void ArenaParts::addHead(Container& parent, const Value& player, const Value& uid, Point corner, double scale)
{
    // The portrait goes in as "id", while the player's own id comes separately as "uid", since the
    // caller passes it beside the record.
    const auto head = placeCell<ItemHead>(parent,
        Value::record({ { "name", player["name"] }, { "id", player["portrait"] },
            { "border", player["border"] }, { "uid", uid }, { "tag", "show_teaminfo" },
            { "team", player["team"] }, { "power", player["power"] } }));
    head->setPosition(corner.x, corner.y);
    head->setScale(scale);
}

void ArenaParts::addNumber(PlacedLine& line, int number, uint32_t color)
{
    // Starts at the present end of the line, with half the box above its middle. The box is only
    // generous room for the digits, not the width they take up.
    const auto label = Place::label(*line.node(), numberToText(number),
        { line.width(), -kNumberBox.y / 2, kNumberBox.x, kNumberBox.y },
        { .size = kNumberFont, .color = color });
    // The font has to be set before the text is measured. The line does not count a label placed
    // on its node directly, so the gap moves its end past the digits for whatever follows.
    label->setFontName(Config::FONT_BITMAP);
    line.gap(label->textBounds().width);
}
