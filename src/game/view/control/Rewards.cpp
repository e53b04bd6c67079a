/*
 * Turns tables of ids and counts into cells on the screen and passes a reply's rewards to the
 * player. place() makes the cells first and then centres each line on the point. heightOf() uses
 * the same length rule, so callers can reserve the space before placing.
 */
#include "game/view/control/Rewards.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Tools.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Popups.h"

namespace {

constexpr size_t kColumns = 5;
constexpr double kGap = 10, kPitch = ItemCell::kSize + kGap;

// Gaps lie only between cells: three take 3 * kPitch - 10, and none take 0 instead of -10.
double lengthOf(size_t cells) { return cells == 0 ? 0 : static_cast<double>(cells) * kPitch - kGap; }

}

std::vector<Reward> Rewards::sorted(const Value& counts, const Rank& rank)
{
    std::vector<Reward> rewards;
    for (const auto& [id, count] : counts.entries())
        rewards.push_back({ id.toText(), count.toInt() });
    std::ranges::stable_sort(rewards, {}, [&](const Reward& reward) { return rank(reward.id); });
    return rewards;
}

Ref<Node> Rewards::cell(Container& parent, const String& id, int count)
{
    if (auto icon = Tools::getIcon(parent, id, count, /*isSmall*/ false, /*isTouch*/ true, /*isStar*/ true))
        return icon;
    return placeCell<ItemEquip>(parent, Value::owning(make<EquipData>(id, count)));
}

std::vector<Ref<Node>> Rewards::place(Container& parent, const std::vector<Reward>& rewards, Point top)
{
    std::vector<Ref<Node>> cells;
    cells.reserve(rewards.size());
    for (const auto& [id, count] : rewards)
        cells.push_back(cell(parent, id, count));
    for (size_t index = 0; index < cells.size(); ++index) {
        const size_t line = index / kColumns, column = index % kColumns;
        const double left = top.x - lengthOf(std::min(kColumns, cells.size() - line * kColumns)) / 2;
        cells[index]->setPosition(
            left + static_cast<double>(column) * kPitch, top.y + static_cast<double>(line) * kPitch);
    }
    return cells;
}

// Rounds up to whole lines: seven cells give 11 / 5 = 2.
double Rewards::heightOf(size_t cells) { return lengthOf((cells + kColumns - 1) / kColumns); }

void Rewards::receive(const Value& delta)
{
    // Asked of the model before setData() changes it; the announcement follows, when the new
    // amounts are in place.
    showRewardWindow(userModel().getRewards(delta));
    userModel().setData(delta);
    announce(MainEvent::UPDATE_HEAD);
}
