/*
 * Builds a confirmation pop-up in one of two forms, chosen by the upType of the hero model. Both
 * forms go through initFrame for the title, the line of change and the two buttons, and through
 * addCost for the price. The panel itself changes nothing on the hero: confirming closes it and
 * then announces the event that initFrame was given, while cancelling just closes it.
 */
#include "game/view/panel/roleinfo/PanelRoleStarRankUp.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/RankConfig.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemReward.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/roleinfo/RoleParts.h"

using namespace role;

namespace {

constexpr std::string_view kName = "PanelRoleStarRankUp";
const bool isRegistered = registerPanel<PanelRoleStarRankUp>(kName);

constexpr int kStarTitle = 21706, kRankTitle = 21707, kStarsText = 35127, kRanksText = 35128,
              kNoteText = 20797, kConfirmText = 20045, kCancelText = 20060;
constexpr double kWidth = 480, kHeight = 305, kShorter = 30, kTallerForACost = 20;
constexpr int kFrameType = 2, kTitleType = 10, kTextSize = 23, kLineLength = 25;
constexpr Rect kChange { 20, 80, kWidth - 40, 33 };
constexpr Point kCosts { 180, 126 };
constexpr double kCostGap = 5, kNoteAboveBottom = 120, kNoteHeight = 32;
constexpr Rect kButton { 65, 84, 140, 60 }; // From the side and from the bottom.

}

void PanelRoleStarRankUp::init()
{
    // Without a selected hero there is nothing to price, so the pop-up stays an empty frame; both
    // builders below dereference select unchecked.
    const ModelRole& heroes = model<ModelRole>();
    if (!heroes.select)
        initPop({ .w = kWidth, .h = kHeight, .bgType = kFrameType });
    else if (heroes.upType == ModelRole::kStarUp)
        initStarUp();
    else
        initRankUp();
}

void PanelRoleStarRankUp::initStarUp()
{
    const AvatarData& hero = *model<ModelRole>().select;
    const bool isLeader = hero.id == userModel().leader;
    // The leader's pop-up is 275 high instead of 305, because the note under the price is left out
    // for the leader.
    initFrame(kStarTitle, msg(kStarsText, { hero.star, hero.star + 1.0 }),
        kHeight - (isLeader ? kShorter : 0), MainEvent::ROLE_STARUP_ENTER);
    const auto cost = addCost("gold", hero.getUpPrice());
    cost->setPosition((kWidth - cost->width()) / 2, kCosts.y);
    if (!isLeader)
        Place::label(*this, msg(kNoteText),
            { kChange.x, height() - kNoteAboveBottom - kNoteHeight / 4, kChange.width, kNoteHeight },
            { .size = kTextSize, .color = Config::COLOR_EFC293, .align = "center" });
}

void PanelRoleStarRankUp::initRankUp()
{
    const AvatarData& hero = *model<ModelRole>().select;
    // Costs are collected first because the height of the frame depends on their number. Gold goes
    // in before the items and so comes first; a hero without a next rank leaves the record empty.
    const Value costs = Value::record();
    if (const auto rank = hero.getRank()) {
        if (rank->gold != 0)
            costs.set("gold", rank->gold);
        for (const auto& [id, count] : rank->need.entries())
            costs.set(id, count);
    }
    // One cost gives 305 - 30 = 275, three give 305 + 3 * 20 = 365.
    initFrame(kRankTitle, msg(kRanksText, { hero.getRankName(), hero.getRankName(false, true) }),
        kHeight + (costs.size() == 1 ? -kShorter : kTallerForACost * costs.size()),
        MainEvent::ROLE_RANKUP_ENTER);
    // The gap grows by 5 with each row: the second cost starts 5 below the end of the first, the
    // third 10 below the end of the second.
    double y = kCosts.y, gap = 0;
    for (const auto& [id, count] : costs.entries()) {
        const auto cost = addCost(id.toText(), count.toInt());
        cost->setPosition(kCosts.x, y);
        gap += kCostGap;
        y += cost->height() + gap;
    }
    Tutorial::advanceAny();
}

void PanelRoleStarRankUp::initFrame(
    int title, const String& change, double height, std::string_view confirmed)
{
    initPop({ .title = msg(title), .w = kWidth, .h = height, .bgType = kFrameType, .titleType = kTitleType });
    _close->setVisible(false); // As it is there, the mask does not close the pop-up.
    Place::label(*this, Tools::formatColor(change, {}, kTextSize, kLineLength), kChange,
        { .size = kTextSize, .align = "center", .isMarkup = true });
    const double y = height - kButton.y;
    // The event goes out only from the callback of closePanel, so its listeners act once this
    // panel is gone. The lambdas keep just a view of the name, so confirmed must point to text
    // that outlives the panel, such as a constant.
    Place::button(*this, msg(kConfirmText), C_Button::NORMAL1,
        { kButton.x, y, kButton.width, kButton.height },
        [confirmed] { ViewManager::instance().closePanel(kName, [confirmed] { announce(confirmed); }); });
    Place::button(*this, msg(kCancelText), C_Button::NORMAL2,
        { kWidth - kButton.x - kButton.width, y, kButton.width, kButton.height }, [] { closePanel(kName); });
}

Ref<Node> PanelRoleStarRankUp::addCost(const String& id, int count)
{
    const Value entry = Value::record({ { "id", id }, { "count", count },
        { "style", ItemReward::kCountBeside }, { "color", Config::COLOR_YELLOW } });
    // Gold gets an explicit scale of 1; items keep whatever scale the cell uses by itself.
    if (id == "gold")
        entry.set("scale", 1);
    return placeCell<ItemReward>(*this, entry);
}
