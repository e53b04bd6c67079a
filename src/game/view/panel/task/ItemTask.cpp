/*
 * Fills the shared quest row with the current step of a main quest: name, goal, icon and sorted
 * gifts, and the progress while it is unfinished.
 */
#include "game/view/panel/task/ItemTask.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Tools.h"

namespace {

constexpr int kProgressText = 30069;
constexpr int kFirstItemRank = 8; // Above all currencies.
constexpr double kGiftGap = 30;

// Items first, experience last.
int giftRank(const String& id)
{
    if (id == "exp")
        return 1;
    // The lowest rank comes first: an item of type 2 gets -(8 + 2) = -10, a currency with cost
    // index 3 gets -3, and experience gets 1.
    const int type = EquipData::getType(id);
    return -(type == EquipConfig::UNDEFINE ? Tools::getCostIndex(id) : kFirstItemRank + type);
}

}

void ItemTask::init()
{
    const Value step = data()["step"], gift = step["gift"];
    auto gifts = Rewards::sorted(gift, giftRank);
    // A VIP level that the player already has is not shown as a gift: at level 3, a gift of level
    // 3 is dropped and one of level 4 stays.
    std::erase_if(
        gifts, [](const Reward& one) { return one.id == "vip_lv" && userModel().vip_Lv >= one.count; });
    const auto ids = gift.keys();
    build({ .title = data()["data"]["name"],
        .text = data()["str"].toText(),
        .icon = step["res"].toText(ids.empty() ? "" : ids.front()),
        .gifts = std::move(gifts),
        .giftGap = kGiftGap });
    if (!isClaimable())
        addRemark(msg(kProgressText, { data()["current_num"], data()["need_num"] }));
}

// Goes by the row's counter alone, while ModelTask::getTaskIsComplete() asks the frontier or the
// heroes for some kinds.
bool ItemTask::isClaimable() const { return data()["current_num"].toInt() >= data()["need_num"].toInt(); }

std::string_view ItemTask::claimEvent() const { return MainEvent::TASK_DONE; }
