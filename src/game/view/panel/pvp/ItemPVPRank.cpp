/*
 * Draws one row of the arena's ranking from its record: badge, head, name, level, power and the
 * reward for the place. The reward is not part of the server's entry but is added as "mark" by
 * CommandPVP::rankingCame.
 */
#include "game/view/panel/pvp/ItemPVPRank.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Number.h"
#include "game/view/control/Place.h"
#include "game/view/panel/pvp/ArenaParts.h"

namespace {

constexpr int kRewardText = 20575;
constexpr int kMedals = 3;

constexpr Rect kRow { 0, 0, 566, 118 };
constexpr Point kBadge { 54, 60 }, kBadgeNumber { 54, 50 };
constexpr double kNumberWidth = 42, kNumberScale = 0.75;
constexpr Point kHead { 102, 11 };
constexpr double kHeadScale = 0.85;
constexpr Rect kName { 208, 20, 214, 36 }, kPower { 292, 68, 160, 30 };
constexpr Point kLevel { 247, 83 }, kRewardLabel { 496, 38 }, kReward { 496, 80 };
constexpr int kSmallName = 18;
constexpr double kIconGap = 4;

}

double ItemPVPRank::width() const { return kRow.width; }

double ItemPVPRank::height() const { return kRow.height; }

void ItemPVPRank::init()
{
    Place::plate(*this, "ui_bg_0001", kRow);
    addBadge(data()["rank"].toInt());
    // The empty uid keeps a tap on the head from showing the line-up as the player's own.
    ArenaParts::addHead(*this, data(), {}, kHead, kHeadScale);
    ArenaParts::addName(*this, data(), kName, kSmallName);
    ArenaParts::addLevel(*this, data(), kLevel);
    ArenaParts::addPower(*this, data(), kPower, "left");
    PlacedLine(*this, kRewardLabel)
        .text(Tools::formatColor(msg(kRewardText), ColorSet { Config::COLOR_BLACK, Config::COLOR_EC3737 }),
            { .isMarkup = true })
        .centre();
    PlacedLine(*this, kReward)
        .icon(Tools::getCostTypeRes("mark"))
        .gap(kIconGap)
        .text(data()["mark"].toText(), { .color = Config::COLOR_BLACK })
        .centre();
}

void ItemPVPRank::addBadge(int rank)
{
    // Ranks 1 to 3 take pictures 0 to 2, which need no number. Any other rank, 0 included, takes
    // picture 3 with the number on it.
    const bool isMedal = rank >= 1 && rank <= kMedals;
    Place::picture(*this, numbered(Config::UI_BG_RANK_, isMedal ? rank - 1 : kMedals), kBadge);
    if (isMedal)
        return;
    const auto number = make<C_Number>(C_Number::NUMBER_1);
    addChild(number);
    number->setText(std::max(rank, 0));
    // Measured after the text is set and before scaling, because the pivot and the scale below
    // both depend on the unscaled size.
    const Rect digits = number->bounds(nullptr);
    number->setPivot(digits.x + digits.width / 2, digits.y + digits.height / 2);
    // Shrinks long numbers to fit 42 across: digits 40 wide keep the scale 0.75, digits 84 wide
    // get 0.5.
    number->setScale(std::min(kNumberScale, kNumberWidth / digits.width));
    number->setPosition(kBadgeNumber.x, kBadgeNumber.y);
}
