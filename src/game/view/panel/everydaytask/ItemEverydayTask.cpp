/*
 * Draws one daily quest and leads the player to where it is done. init() prepares gifts and goal
 * text, hands them to build(), and then adds progress with a button, or a remark, to a row that
 * cannot be claimed yet. The button calls goTo(), which opens the campaign or looks the kind up in
 * kLinks and checks its unlock. Claiming runs through the base class, which gets its condition and
 * its event from the overrides here.
 */
#include "game/view/panel/everydaytask/ItemEverydayTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/task/ModelTask.h"
#include "platform/display/Quad.h"

namespace {

constexpr int kGoText = 20128, kProgressText = 30004, kNotServedText = 20175, kNoEliteText = 20341;
constexpr Rect kGo { 436, 54, 102, 58 };
constexpr double kGiftGap = 35;
constexpr int kUnknownGiftSize = 30;

struct Link {
    std::string_view kind;
    const char* panel;
    int function = 0; // Of the unlock table; 0 is always open.
    bool tellsLock = true;
};
constexpr Link kLinks[] {
    { ModelTask::WAGER_USE, "PanelOpenAward" },
    { ModelTask::SKILL_UP, "PanelRoleList" },
    { ModelTask::PVE_CYCLE, "PanelGrave", 24 },
    { ModelTask::PVP, "PanelPVP", 20 },
    { ModelTask::GOLD_BUY, "PanelGoldBuy", 38 },
    { ModelTask::UNIVERSE, "PanelBingo", 21 },
    { ModelTask::HORCRUX, "PanelHorcrux", 14 },
    { ModelTask::HELL, "PanelHellMain", 23, false },
    { ModelTask::GRAVE, "PanelGraveOre", 25, false },
};

void openCampaign(int mode)
{
    ModelPVE& campaign = model<ModelPVE>();
    if (mode == ModelPVE::ADVANCED) {
        // The check stands before any change to the campaign model, so a refusal leaves the model
        // as it was.
        if (!userModel().isAdvancedBattleOpen()) {
            toast(kNoEliteText);
            return;
        }
        campaign.resetValue();
    }
    campaign.type = campaign.m_pre_select_type = mode;
    campaign.pveFrom = ModelPVE::FROM_TASK;
    showPanel("PanelPVE",
        Value::record({ { "pve_select_from", ModelPVE::FROM_TASK }, { "pve_select_type", mode } }));
}

// A kind that is in neither the campaign test nor the table does nothing. For a function of 0 the
// unlock is not even asked, as && stops at the zero.
void goTo(const String& kind)
{
    if (kind == ModelTask::COMBAT || kind == ModelTask::COMBAT_ADVANCED) {
        openCampaign(kind == ModelTask::COMBAT ? ModelPVE::NORMAL : ModelPVE::ADVANCED);
        return;
    }
    const auto link = std::ranges::find(kLinks, kind, &Link::kind);
    if (link == std::end(kLinks)
        || (link->function && !userModel().getUnlock(link->function, link->tellsLock)))
        return;
    // Set only after the unlock check has passed, so a locked screen leaves no trace in the model.
    if (kind == ModelTask::PVE_CYCLE)
        model<ModelPVE>().pveFrom = ModelPVE::FROM_TASK;
    showPanel(link->panel);
}

}

void ItemEverydayTask::init()
{
    // Experience sorts before the other gifts.
    auto gifts = Rewards::sorted(data()["gift"], [](const String& id) { return id == "exp" ? 0 : 1; });
    for (Reward& gift : gifts)
        gift.count = shownAmount(gift.count);
    build({ .title = data()["name"],
        .text = goalText(),
        .icon = data()["res"].toText(),
        .gifts = std::move(gifts),
        .giftGap = kGiftGap });
    // A claimable row needs no remark and no way to the quest.
    if (isClaimable())
        return;
    if (data()["need_num"].toInt() > 0) {
        addRemark(msg(kProgressText, { data()["current_num"], data()["need_num"] }));
        Place::button(*this, msg(kGoText), C_Button::NORMAL1, kGo, [kind = name] { goTo(kind); })->name
            = "go_" + name;
    } else if (data()["hour"]) {
        addRemark(msg(kNotServedText));
    }
}

// Only a VIP's amounts go through dailyAmount(); others see the configured number.
int ItemEverydayTask::shownAmount(const Value& amount) const
{
    return gameModel().getIsVip() ? ModelTask::dailyAmount(data()["type"].toText(), amount) : amount.toInt();
}

String ItemEverydayTask::goalText() const
{
    const Value info = data()["info"], gift = data()["gift"];
    const auto ids = gift.keys();
    const int amount = ids.empty() ? 0 : shownAmount(gift[ids.front()]);
    // The first case that fits fills the text. A need of 3 gives 3, whatever the gift; hours 12
    // and 14 with a first gift of 50 give 12, 14 and 50.
    if (data()["need"].toInt() > 0)
        return msg(info, { data()["need"] });
    if (const Value hours = data()["hour"])
        return msg(info, { hours[0], hours[1], amount });
    // An unlock level in the second field puts 0 into the text, except for VIP_SWEEP, which goes
    // on to show the amount of its first gift.
    if (data()["unlock_lv"][1].toInt() > 0 && data()["type"] != ModelTask::VIP_SWEEP)
        return msg(info, { 0 });
    return msg(info, { amount });
}

// A gift whose icon the base class cannot add gets a red square and still counts as added.
bool ItemEverydayTask::addGiftIcon(Container& line, const String& id)
{
    if (!ItemQuest::addGiftIcon(line, id))
        line.addChild(Tools::getQuad(kUnknownGiftSize, kUnknownGiftSize, 0xFF0000));
    return true;
}

bool ItemEverydayTask::isClaimable() const { return ModelTask::isDailyRowClaimable(data()); }

std::string_view ItemEverydayTask::claimEvent() const { return MainEvent::EVERYDAYTASK_GET; }
