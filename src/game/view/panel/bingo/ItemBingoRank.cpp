/*
 * Builds one row of the ranking from its data record. The plate goes in first because later
 * children are drawn over it; the badge with the rank's reward, the head, the name with the level,
 * and the score follow. Texts of unknown length, such as the rank and the name, are scaled down to
 * fit their places.
 */
#include "game/view/panel/bingo/ItemBingoRank.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Number.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemHead.h"
#include "game/view/control/Place.h"
#include "game/view/control/Strip.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/bingo/ModelBingo.h"

namespace {

constexpr int kRewardText = 20575, kScoreText = 20733;

constexpr Rect kPlate { 0, 0, 580, 135 }, kPlateGrid { 30, 30, 20, 20 };
// Ten more than the plate, which leaves a gap below it before the next row.
constexpr double kHeight = 145;
constexpr Rect kBadge { 20, 20, 70, 80 };
constexpr double kMedalY = 50, kMedalWidth = 44; // Of its disc.
constexpr int kPlainBadge = 3;
constexpr Point kReward { 22, 111 };
constexpr double kSoulsX = kReward.x + 115;
constexpr double kHeadX = 220;
constexpr Rect kName { 368, 20, 205, 38 }, kLevel { 338, 23, 50, 32 }, kScore { 343, 73, 220, 35 };
constexpr double kVipGap = 5, kVipScale = 0.7;
constexpr int kShortName = 6;
constexpr uint32_t kWordColor = 0x231B15, kNumberColor = 0x5D2800;
constexpr double kStripEnd = 20;

}

double ItemBingoRank::width() const { return kPlate.width; }
double ItemBingoRank::height() const { return kHeight; }

void ItemBingoRank::init()
{
    const auto plate = Tools::getNineSliceImage("ui_bg_skill_0001", kPlateGrid);
    plate->setWidth(kPlate.width);
    plate->setHeight(kPlate.height);
    addChild(plate);
    addPlace();

    const auto head = placeCell<ItemHead>(
        *this, Value::record({ { "id", data()["portrait"] }, { "border", data()["border"] } }));
    // Centred on the plate's height, not on the taller height the row reports.
    head->setPosition(kHeadX, (kPlate.height - head->height()) / 2);
    addName();

    Place::stretched(*this, Config::UI_BG_PVP, kScore);
    const String score = msg(kScoreText) + " (" + std::to_string(data()["score"].toInt()) + ")";
    Place::label(*this, Tools::formatColor(score, Value::list({ kWordColor, kNumberColor }), 20), kScore,
        { .size = 20, .align = "center", .isMarkup = true });
}

void ItemBingoRank::addPlace()
{
    // A missing or negative rank becomes 0, which gets the plain badge below.
    const int place = std::max(data()["rank"].toInt(), 0);
    // Ranks 1 to 3 have badges 0 to 2 of their own, and any other rank shares badge 3: rank 2
    // takes badge 1, rank 15 takes badge 3.
    const int badge = place >= 1 && place <= kPlainBadge ? place - 1 : kPlainBadge;
    Place::stretched(*this, numbered(Config::UI_BG_RANK_, badge), kBadge);
    // Only the shared badge needs a number drawn on it.
    if (badge == kPlainBadge) {
        const auto number = make<C_Number>(C_Number::NUMBER_1);
        addChild(number);
        number->setText(place);
        // The text has to be set before this, as the scale depends on its width. A number 88 wide
        // is scaled to 44 / 88 = 0.5, a narrow one to no more than 0.8, and the lower bound of 1
        // avoids dividing by zero.
        number->setScale(std::min(0.8, kMedalWidth / std::max(number->width(), 1.0)));
        number->setPosition(kBadge.x + (kBadge.width - number->width()) / 2, kMedalY - number->height() / 2);
    }
    PlacedLine(*this, kReward).text(msg(kRewardText), { .size = 20, .color = kWordColor });
    PlacedLine(*this, { kSoulsX, kReward.y })
        .icon(Tools::getCostTypeRes("soul"), 0.8)
        .text(std::to_string(ModelBingo::getRankGift(place)["soul"].toInt()),
            { .size = 20, .color = kNumberColor });
}

void ItemBingoRank::addName()
{
    placeStrip(*this, Config::UI_BG_NAME, kStripEnd, kName);
    placeStrip(*this, Config::UI_BG_LEVEL, kStripEnd, kLevel);
    Place::label(*this, std::to_string(data()["lv"].toInt()), kLevel, { .align = "center" });

    const String player = data()["name"].toText();
    // The middle of the space right of the level plate: that plate ends at 388 and the name's at
    // 573, so the line is centred on 480.5.
    PlacedLine line(*this, { (kLevel.right() + kName.right()) / 2, kName.y + kName.height / 2 });
    line.text(player, { .size = Tools::getStringLength(player) <= kShortName ? 20 : 18 });
    const int vip = data()["vip_lv"].toInt();
    // The badge needs both the VIP feature switched on and a level above 0; otherwise the name
    // stands alone.
    if (const auto badge = gameModel().getIsVip() && vip > 0 ? Tools::getVipIcon(vip) : nullptr)
        line.gap(kVipGap).icon(badge->shownTexture(), kVipScale);
    line.centre().node()->setScale(
        std::min(1.0, (kName.right() - kLevel.right() - 2 * kVipGap) / std::max(line.width(), 1.0)));
}
