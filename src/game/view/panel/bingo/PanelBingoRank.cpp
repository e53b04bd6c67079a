/*
 * Shows the player's own standing and reward above the list of ranked players. It is filled once,
 * in init, from what the model holds at that moment, so the rows and the standing have to be
 * stored before it opens.
 */
#include "game/view/panel/bingo/PanelBingoRank.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/panel/bingo/ItemBingoRank.h"
#include "game/view/panel/bingo/ModelBingo.h"

namespace {

// PanelBingo opens the panel by this string, so the two have to stay the same.
const bool isRegistered = registerPanel<PanelBingoRank>("PanelBingoRank");

constexpr int kRankText = 30207, kScoreText = 20852, kBestText = 30260, kRewardText = 20873,
              kNoneText = 20874;

constexpr Point kSize { 635, 762 };
constexpr double kRise = 15;
constexpr Point kRank { 36, 44 }, kBest { 390, 44 }, kScore { 36, 79 }, kReward { 36, 114 };
constexpr Point kValueBox { 140, 36 }, kHeader { 317.5, 165 };
constexpr double kRewardGap = 15, kIconScale = 0.8;
constexpr Rect kList { 25, 197, 580, 555 };
constexpr LabelStyle kLabel { .size = 20, .color = 0xEFC293 };

}

void PanelBingoRank::init()
{
    initPop({ .w = kSize.x, .h = kSize.y, .bgType = 201, .closeType = 1 });
    setY(y() - kRise);
    const ModelBingo& bingo = model<ModelBingo>();
    // A place beyond the ranked ones is passed as 0, which addValue turns into the word for none.
    addValue(msg(kRankText, { "" }), bingo.rank <= ModelBingo::rankedPlaces() ? bingo.rank : 0, kRank);
    addValue(msg(kBestText, { "" }), bingo.maxRank, kBest);
    addValue(msg(kScoreText), bingo.score, kScore);
    // The model's -1 for no place becomes 0 before the gift is looked up.
    addOwnReward(std::max(bingo.rank, 0));
    Place::picture(*this, "ui_bg_activity_line_0002", kHeader);
    Place::picture(*this, Config::UI_BG_RANK_TITLE, kHeader);

    setList(kList.x, kList.y, kList.width, kList.height);
    setTimeList<ItemBingoRank>(bingo.myRank.copyValues());
    const auto frame = Tools::getNineSliceImage("ui_bg_mask_0001");
    frame->setWidth(kSize.x);
    frame->setHeight(kSize.y);
    // Added after the list is set up, to lie over its edges.
    addChild(frame);
}

void PanelBingoRank::addValue(const String& label, int value, Point start)
{
    // The value starts where its label ends, so labels of different lengths need no positions of
    // their own.
    const double x = start.x + PlacedLine(*this, start).text(label, kLabel).width();
    const auto field = Place::label(*this, value > 0 ? std::to_string(value) : msg(kNoneText),
        { x, start.y - kValueBox.y / 2, kValueBox.x, kValueBox.y });
    if (value > 0)
        field->setFontName(Config::FONT_BITMAP);
}

void PanelBingoRank::addOwnReward(int place)
{
    const Value reward = ModelBingo::getRankGift(place);
    std::vector<String> currencies = reward.keys();
    // The sort key is the position in kOrder; an unlisted currency gets 3 and goes last. Gold,
    // another one and soul become soul, gold, other, and unlisted ones keep their order among
    // themselves.
    std::ranges::stable_sort(currencies, {}, [](const String& id) {
        constexpr std::string_view kOrder[] { "soul", "coin", "gold" };
        return std::ranges::find(kOrder, id) - kOrder;
    });
    PlacedLine line(*this, kReward);
    line.text(msg(kRewardText), kLabel);
    for (const String& id : currencies)
        line.iconOf(id, kIconScale).text(reward[id].toText()).gap(kRewardGap);
}
