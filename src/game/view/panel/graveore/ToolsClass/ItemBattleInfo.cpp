/*
 * Draws one report of a robbery from the player's point of view. init() compares the attacker's
 * uid with the player's to find which side the player was on, and that choice decides the result
 * picture, the wording, the loot and whose head is shown. tell() and age() only make texts, while
 * addHead() draws the opponent.
 */
#include "game/view/panel/graveore/ToolsClass/ItemBattleInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemHead.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"
#include "platform/text/Markup.h"

namespace {

constexpr int kRobbedText = 22730, kDefendedText = 22731, kWasRobbedText = 22732, kFailedText = 22741;
constexpr int kAgeText = 30230;

constexpr Rect kPlateGrid { 60, 60, 20, 20 };
constexpr Point kStatus { 82, 50 }, kHead { 218, 62 };
constexpr double kStatusScale = 0.36;
constexpr Rect kAge { 12, 84, 140, 30 }, kLevel { 190, 98, 55, 25 }, kText { 295, 12, 235, 105 };
constexpr int kTextSize = 20, kLineMax = 11, kNoWrap = 1000;

// Names the other side and picks one of four texts by side and outcome. Loot appears only after a
// successful attack, and each side reads its own record of it: attack_show_reward for the
// attacker, defence_show_fail for the defender.
String tell(const Value& report, bool isAttacker)
{
    const Value name = report[isAttacker ? "defence" : "attack"]["name"];
    if (!report["is_success"])
        return msg(isAttacker ? kFailedText : kDefendedText, { name });
    const Value loot = report[isAttacker ? "attack_show_reward" : "defence_show_fail"];
    return msg(isAttacker ? kRobbedText : kWasRobbedText,
        { name, loot["gold"].toInt(), loot["horcrux_money"].toInt() });
}

String age(const Value& report)
{
    // Both times are in milliseconds. 4999 of them count as 4 seconds, while 400, or a report that
    // seems to come from the future, would give 0 or less and is raised to 1.
    const double seconds = std::trunc((gameModel().serverTime - report["send_t"].toNumber(0)) / 1000);
    return msg(kAgeText,
        { Tools::formatTime(std::max(seconds, 1.0), /*style*/ false, /*isSecond*/ true, /*ceilDay*/ true) });
}

}

void ItemBattleInfo::init()
{
    const Value report = data()["data"];
    const bool isAttacker = report["attack"]["uid"].toText() == userModel().uid;
    // The player has won if a success was their own or a failure was the attacker's. A defender
    // with is_success false compares false with false, which is true.
    const bool isWon = isAttacker == report["is_success"].toBool();

    const auto plate = Tools::getNineSliceImage("ui_bg_0016", kPlateGrid);
    plate->setWidth(kSize.x);
    plate->setHeight(kSize.y);
    addChild(plate);
    Place::picture(*this, isWon ? "ui_bg_iswin_0000" : "ui_bg_iswin_0001", kStatus, kStatusScale);
    Place::label(
        *this, age(report), kAge, { .size = kTextSize, .color = MineParts::kBrown, .align = "center" });
    addHead(report[isAttacker ? "defence" : "attack"]);

    // Wrapped before it is escaped, so that no break falls into an entity.
    const String text = escapeMarkup(Tools::formatLineMax(tell(report, isAttacker), kLineMax));
    Place::label(*this,
        Tools::formatColor(text, Value::list({ MineParts::kBrown, 0xFFFFFF }), kTextSize, kNoWrap), kText,
        { .size = kTextSize, .isMarkup = true });
}

void ItemBattleInfo::addHead(const Value& player)
{
    const auto head = placeCell<ItemHead>(
        *this, Value::record({ { "id", player["portrait"] }, { "border", player["border"] } }));
    // kHead is the middle of the head, so half its size is taken off. The level plate below is
    // centred on nearly the same x: 190 + 55 / 2 = 217.5.
    head->setPosition(kHead.x - head->width() / 2, kHead.y - head->height() / 2);
    head->setTouchable(false);
    Place::stretched(*this, Config::UI_BG_ROLELEVEL, kLevel);
    Place::label(
        *this, std::to_string(player["lv"].toInt()), kLevel, { .size = kTextSize, .align = "center" });
}
