/*
 * Draws a bar of the ranking score with a reward box at each spending threshold. init places the
 * boxes and fills the bar, and updateBox redraws a single box from the ranking model, which holds
 * the score and the claims. A tap on a box that can be claimed goes to the callback given at
 * construction; other taps show what the box holds.
 */
#include "game/view/panel/activity/SpendingBar.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/ItemCell.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"
#include "game/view/panel/rank/ModelRank.h"

namespace {

constexpr int kThresholdText = 35146, kGoalText = 35133, kGoalTailText = 35131, kClaimedText = 20908;
constexpr Rect kBar { 30, 42, 470, 26 };
constexpr double kBoxY = kBar.y + kBar.height / 2, kThresholdY = 114, kBoxSize = 76, kIconScale = 0.7;
constexpr const char* kGlows[] { Config::EFFECT_CONSUME_COST1, Config::EFFECT_CONSUME_COST2,
    Config::EFFECT_CONSUME_COST3 };
constexpr size_t kLastChest = 2;

ModelRank& ranking() { return model<ModelRank>(); }

}

SpendingBar::SpendingBar(Callback<void(int)> claim)
    : m_claim(std::move(claim))
{
}

void SpendingBar::init()
{
    const auto thresholds = ranking().getConsumeCostArr().value_or(std::vector<int>());
    // The last threshold is taken as the full bar, so the list must ascend. At least 1 avoids a
    // division by zero. With 100, 500 and 1000, a score of 250 fills a quarter, and the box for
    // 500 stands at 30 + 470 * 0.5 = 265.
    const double most = thresholds.empty() ? 1 : std::max(thresholds.back(), 1);
    const auto share = [most](int amount) { return std::clamp(amount / most, 0.0, 1.0); };
    const auto bar = make<C_Bar>("ui_bg_bar_3_0000", "ui_bg_bar_3_0001");
    bar->setPosition(kBar.x, kBar.y);
    addChild(bar);
    bar->percent(share(ranking().currentScore));

    for (const int threshold : thresholds) {
        const double x = kBar.x + kBar.width * share(threshold);
        // The size is read before the insertion, so the first box gets position 0.
        m_boxes.emplace(threshold, Box { Place::group(*this, { x, kBoxY }), m_boxes.size() });
        PlacedLine(*this, { x, kThresholdY })
            .iconOf("coin", kIconScale)
            .text(msg(kThresholdText, { threshold }), { .size = 20, .isOutlined = true })
            .centre();
        const Rect area { x - kBoxSize / 2, kBoxY - kBoxSize / 2, kBoxSize, kBoxSize };
        Place::tapArea(*this, area, { this, [this, threshold] { tapped(threshold); } })->name
            = "box_" + std::to_string(threshold);
        // Needs the entry made above; for an unknown threshold it does nothing.
        updateBox(threshold);
    }
}

void SpendingBar::updateBox(int threshold)
{
    const auto found = m_boxes.find(threshold);
    if (found == m_boxes.end())
        return;
    const auto& [place, position] = found->second;
    place->removeChildren(Disposal::Dispose);
    place->setTouchable(false);
    const bool isClaimed = ranking().checkIsGet(threshold);
    // Only a reached, unclaimed box glows. There are three glows, so boxes from position 3 on have
    // none, and their chest picture stays that of position 2.
    if (!isClaimed && ranking().currentScore >= threshold && position < std::size(kGlows))
        Place::effectFrom(*place, kGlows[position]);

    const auto gifts = Rewards::sorted(ranking().getConsumeCostGift()[threshold], Tools::getCostIndex);
    // A single reward shows as its own icon; several, or one without an icon, show as a chest.
    Ref<Node> box = gifts.size() == 1 ? Tools::getIcon(*place, gifts[0].id, gifts[0].count) : nullptr;
    if (box) {
        box->setScale(kBoxSize / ItemCell::kSize);
        box->setPosition(-kBoxSize / 2, -kBoxSize / 2);
    } else {
        const String chest = numbered(Config::UI_BG_GOLDBUYBOX_, std::min(position, kLastChest));
        box = Place::picture(*place, isClaimed ? "ui_bg_goldbuyopenbox_0000" : chest, {});
    }
    if (isClaimed)
        Tools::setGrayFilter(*box);
}

void SpendingBar::tapped(int threshold)
{
    // Claiming only calls back; the box changes its look when updateBox runs.
    const bool isClaimed = ranking().checkIsGet(threshold);
    if (!isClaimed && ranking().currentScore >= threshold) {
        m_claim(threshold);
        return;
    }
    const Value gifts = userModel().getRewards(ranking().getConsumeCostGift()[threshold], /*isSyn*/ false);
    announce(MainEvent::SHOW_GIFTS,
        isClaimed ? Value::record({ { "title", msg(kClaimedText) }, { "data", gifts } })
                  : Value::record({ { "title", msg(kGoalText, { threshold }) }, { "costId", "coin" },
                      { "data", gifts }, { "title2", msg(kGoalTailText) } }));
}
