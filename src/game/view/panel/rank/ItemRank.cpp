/*
 * Draws one row of a ranking, in a form that depends on the current ranking and tab. init reads
 * the place and then takes one of three paths: a campaign row, a reward row, or a player row with
 * standing; the first two return early. The height starts at kHeight and only rewards make it
 * grow, so height() is final only after init.
 */
#include "game/view/panel/rank/ItemRank.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemHead.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/rank/ModelRank.h"

namespace {

constexpr int kLevelText = 30008, kSpentText = 35133, kPlaceText = 35144;
constexpr int kPlacesWithBanner = 3;
constexpr size_t kCellsInLine = 5;
constexpr Rect kBanner { 0, 0, ItemRank::kWidth, 50 }, kHead { 34, 60, 108, 108 }, kName { 160, 70, 230, 36 };
constexpr Rect kLevel { 160, 118, 120, 36 }, kStage { 160, 118, 350, 36 };
constexpr Point kRewards { ItemRank::kWidth / 2, 66 }, kVip { 495, 88 }, kScore { 495, 136 };
constexpr double kFurtherLine = 110, kIconScale = 0.75;
constexpr LabelStyle kStyle { .size = 20 };

}

void ItemRank::init()
{
    m_height = kHeight;
    // Player rows carry rank, while those from ModelRank::placeRewards carry only reward and
    // index.
    const int place = (data()["rank"] ? data()["rank"] : data()["index"]).toInt();
    const String& kind = gameModel().current_rank;
    if (kind == ModelRank::RANK_COMBAT_MAIN) {
        addCampaignRow(place);
        return;
    }
    addBanner(place);
    const auto title = ModelRank::placeTitle(place);
    addChild(title);
    title->setPosition((kWidth - title->width()) / 2, kBanner.height / 2);
    if (kind == ModelRank::RANK_CONSUME_COST && model<ModelRank>().currentSelect == ModelRank::kRewardsTab) {
        addRewards();
        return;
    }
    addPlayer();
    addStanding();
}

void ItemRank::addBanner(int place)
{
    // Places 1 to 3 use pictures 2 to 4 and the rest picture 0.
    const int look = place >= 1 && place <= kPlacesWithBanner ? place + 1 : 0;
    addChild(Tools::getImage(numbered(Config::UI_BG_ACTIVITY_LINE_, look)));
}

void ItemRank::addRewards()
{
    const auto cells
        = Rewards::place(*this, Rewards::sorted(data()["reward"], Tools::getCostIndex), kRewards);
    // Five cells fit a line: 5 add (5 - 1) / 5 = 0 lines, 6 add one and make the row 290 high. The
    // size is unsigned, so an empty list must not reach the subtraction.
    if (!cells.empty())
        m_height += static_cast<double>((cells.size() - 1) / kCellsInLine) * kFurtherLine;
}

void ItemRank::addPlayer()
{
    const auto head = placeCell<ItemHead>(*this,
        Value::record(
            { { "name", data()["name"] }, { "id", data()["portrait"] }, { "border", data()["border"] } }));
    head->setScale(kHead.width / head->width());
    head->setPosition(kHead.x, kHead.y);
    Place::label(*this, data()["name"].toText(), kName, kStyle);
}

void ItemRank::addStanding()
{
    if (const auto badge = Tools::getVipIcon(data()["vip_lv"].toInt())) {
        // kVip gives the badge's right edge and vertical middle.
        badge->setPosition(kVip.x - badge->width(), kVip.y - badge->height() / 2);
        addChild(badge);
    }
    Place::label(*this, msg(kLevelText, { data()["lv"].toInt() }), kLevel, kStyle);
    if (gameModel().current_rank == ModelRank::RANK_CONSUME_COST) {
        PlacedLine(*this, kScore)
            .iconOf("coin", kIconScale)
            .text(msg(kSpentText, { data()["score"].toInt() }), kStyle)
            .alignRight();
    }
}

// The score's digits: one of no meaning, two of the chapter, two of the stage's position in it.
void ItemRank::addCampaignRow(int place)
{
    const String digits = data()["score"].toText();
    // For 10304 the chapter is B03 and the stage is entry 4 of its combat list. A shorter score or
    // an unknown chapter leaves the row empty.
    const Value chapter = digits.size() < 5 ? Value() : gameModel().cfg_Battle["B" + digits.substr(1, 2)];
    if (!chapter)
        return;
    addBanner(place);
    Place::label(*this, msg(kPlaceText, { place }), kBanner, { .align = "center" });
    addPlayer();
    const String title = chapter["name"].toText();
    const Value stage = gameModel().cfg_Combat[chapter["combat"][Value(digits.substr(3, 2)).toInt()]];
    // Keeps the chapter's name up to its first space, or whole if it has none.
    Place::label(*this, title.substr(0, title.find(' ')) + "   " + stage["name"].toText(), kStage, kStyle);
}
