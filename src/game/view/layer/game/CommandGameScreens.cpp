/*
 * Opens the game's windows on request and carries out the item, sweep and line-up actions behind
 * them. The screen handlers first put what a panel needs into shared models such as m_game and
 * m_pve, then show the panel, so that order matters. The action handlers send a request under an
 * action name, and itemReplies maps that name to the method that takes the reply. A reply is
 * written into the user model before events are announced, so that listeners find the new state.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/CommandGame.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/PanelShowGifts.h"
#include "game/view/panel/read/PanelRead.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

constexpr int kGoldExchange = 38; // Function.
constexpr int kBoughtText = 20140;
// Stored in openShopId once a notice has been dealt with; it matches neither merchant.
constexpr int kNoShop = -1;

}

// The names must equal those passed to send further down, or a reply finds no handler here.
CommandGame::Routes CommandGame::itemReplies()
{
    static constexpr Route kReplies[] {
        { "combat_advanced_buy", &CommandGame::attemptsBought },
        { "combat_sweep", &CommandGame::swept },
        { "shop_buy", &CommandGame::bought },
        { "pvp_team", &CommandGame::pvpTeamSaved },
        { "graveore_team", &CommandGame::mineTeamSaved },
        { "thief", &CommandGame::thiefCaught },
        { "sell", &CommandGame::sold },
        { "star_reward", &CommandGame::giftTaken },
    };
    return kReplies;
}

// Screens

void CommandGame::BREAK_ROLEINFO(const Value& data)
{
    ModelRole& heroes = model<ModelRole>();
    // The index below is a position in this list, so the list must be rebuilt before the search.
    // An unknown id gives a negative index and opens nothing.
    heroes.initRoleList();
    const int index = heroes.getIndex(data["id"].toText());
    if (index < 0)
        return;
    heroes.type = data["type"].toText();
    heroes.index = index;
    heroes.select = heroes.list[static_cast<size_t>(index)];
    showPanel("PanelRoleInfo");
}

void CommandGame::UPDATE_LVUP(const Value&)
{
    // The points grow by the levels gained, which can be more than one: from level 10 to 12 it
    // passes 2.
    if (m_game->getSkillPointRecover())
        m_user->setSkillPointsMax(numberToInt(static_cast<double>(m_user->lv) - m_user->lvOld));
    showPanel("PanelRoleLvUp");
    model<ModelDragon>().checkTag();
    m_task->checkAllTag();
}

void CommandGame::UPDATE_VIPLEVELUP(const Value&)
{
    // The VIP condition is tested now, while the window itself may have to wait for the end of a
    // tutorial.
    if (m_game->getIsVip())
        afterTutorial([] { showPanel("PanelVipLevelUp"); });
}

void CommandGame::SHOW_AVATAR(const Value& data)
{
    // Without a record the panel opens with the avatar chosen before.
    if (data.isRecord())
        model<ModelOpenAward>().currentAvatar = data["id"].toText();
    showPanel("PanelOpenAwardAvatar");
}

void CommandGame::BREAK_PAY(const Value&)
{
    m_game->isPayIndex = 0;
    showPanel("PanelPay");
}

void CommandGame::BREAK_GOLD(const Value&)
{
    if (m_user->getUnlock(kGoldExchange))
        showPanel("PanelGoldBuy");
}

void CommandGame::SHOW_SHOPINFO(const Value& data)
{
    m_game->goodsData = data;
    showPanel("PanelGoodsInfo");
}

void CommandGame::SHOW_SHOP(const Value& data)
{
    // A type without a configuration opens no shop.
    if (!m_game->cfg_Shop[data["type"]])
        return;
    showPanel("PanelShop", Value::record({ { "type", data["type"] } }));
}

// The reader shows itself on the native layer, which keeps it.
void CommandGame::SHOW_READ(const Value&) { (void)make<PanelRead>(); }

void CommandGame::SHOW_TEAMINFO(const Value& data)
{
    m_pve->pvpTeam = data["team"];
    // If the entry is missing, pvpPower keeps its earlier value.
    if (const Value power = data["power"])
        m_pve->pvpPower = power.toNumber(0);
    showPanel("PanelTeamInfo", data);
}

void CommandGame::SHOW_EMBATTLE(const Value& data)
{
    m_pve->type = data["type"].toInt();
    m_pve->teamDisn = data["team"];
    const int type = m_pve->type;
    // The tag is read for these three modes only; in the others signType keeps what an earlier
    // mode left there.
    if (type == ModelPVE::PVP || type == ModelPVE::HELL || type == ModelPVE::GRAVEORE)
        m_pve->signType = data["tag"].toInt();
    // Depends on the signType set just above, so the two steps can't be swapped.
    if (type == ModelPVE::PVP && m_pve->signType == 0)
        m_pve->pvpFight = data["pvpFight"];
    showPanel("PanelEmbattle");
}

// The merchant whom the last notice announced. In a tutorial he waits in the city, as the next step points at
// the screen that his shop would cover.
void CommandGame::CHECK_SHOP_ISOPEN(const Value&)
{
    // Reset before the tutorial check, so a notice that came during a tutorial is used up and
    // doesn't open the shop on a later call.
    const int building = std::exchange(m_game->openShopId, kNoShop);
    if (m_guide->isGuide())
        return;
    if (building == ModelRandomShop::kDog || building == ModelRandomShop::kBusinessmen) {
        const std::string_view shop = building == ModelRandomShop::kDog ? ModelRandomShop::SHOP_DOG
                                                                        : ModelRandomShop::SHOP_BUSINESSMEN;
        // Set ahead of the event, so that the type is in place when the shop opens.
        m_merchants->curOpenshopType = shop;
        announce(MainEvent::SHOW_SHOP, Value::record({ { "type", shop } }));
    }
}

// Rewards

void CommandGame::SHOW_REWARD(const Value& data)
{
    m_game->title = data["title"].toText();
    // Adds to the rewards already waiting instead of replacing them, so two calls in a row can
    // fill one window; the title is that of the last call. Of counts 5, 0 and -3 only the 5 is
    // kept.
    for (const Value& reward : data["data"].items())
        if (reward["count"].toNumber(0) > 0) // A delta also lists what was spent.
            m_game->rewards.push(reward);
    SHOW_REWARD_COMPLETE({});
}

void CommandGame::SHOW_REWARD_COMPLETE(const Value&)
{
    // Also the way to ask again for rewards still in the list; with an empty list no window
    // appears.
    if (!m_game->rewards.isEmpty())
        showPanel("PanelReward");
}

void CommandGame::SHOW_GIFTS(const Value& data)
{
    if (!data.isRecord())
        return;
    // Unlike SHOW_REWARD this replaces the list, and anything other than a list counts as no
    // rewards.
    m_game->rewards = data["data"].isList() ? data["data"] : Value::list();
    // The texts are static members of the panel, so they have to be set before it is shown.
    PanelShowGifts::title = data["title"].toText();
    PanelShowGifts::costId = data["costId"].toText();
    PanelShowGifts::title2 = data["title2"].toText();
    showPanel("PanelShowGifts");
}

// Items and line-ups

void CommandGame::PVE_COMBAT_ADVANCED_BUY(const Value& data)
{
    send(&ServerGame::send_CombatAdvanced_buy, "combat_advanced_buy", data);
}

void CommandGame::PVE_COMBAT_SWEEP(const Value& data)
{
    send(&ServerGame::send_CombatSweep, "combat_sweep", data);
}

void CommandGame::PVE_GET_GIFT(const Value& data) { send(&ServerGame::get_gift, "star_reward", data); }

void CommandGame::SHOP_BUY(const Value& data) { send(&ServerGame::send_ShopBuy, "shop_buy", data); }

void CommandGame::SELL_ITEM(const Value& data) { send(&ServerGame::send_Sell, "sell", data); }

void CommandGame::GET_THIEF(const Value&) { send(&ServerGame::send_Thief, "thief"); }

void CommandGame::SAVE_TEAM(const Value& data)
{
    // Only these two modes save a line-up on the server; for other types nothing is sent. The mine
    // request names its team by the tag, passed on as type.
    if (data["type"] == ModelPVE::PVP)
        send(&ServerGame::send_PvpTeam, "pvp_team", Value::record({ { "myteam", data["team"] } }));
    else if (data["type"] == ModelPVE::GRAVEORE)
        send(&ServerGame::send_GraveoreSave, "graveore_team",
            Value::record({ { "type", data["tag"] }, { "teams", data["team"] } }));
}

void CommandGame::attemptsBought(const Value& reply)
{
    const Value data = reply["data"];
    m_user->setData(data["syn_data"]);
    announce(MainEvent::UPDATE_HEAD);
    m_user->attrs.set("combat_advanced_count", data["combat_advanced_count"]);
    // The bid comes from the parameters returned with the reply, which tell which stage's counter
    // to change.
    m_user->attrs["combat_info"][reply["params"]["bid"]][ModelPVE::ADVANCED].set(
        "count", data["combat_info_count"]);
    announce(MainEvent::PVE_COMBAT_ADVANCED_UPDATE);
}

void CommandGame::swept(const Value& reply)
{
    const Value data = reply["data"], params = reply["params"];
    m_user->setData(data["syn_data"]);
    announce(MainEvent::UPDATE_HEAD);
    // The panel takes its rewards from the model, so both fields are filled before it opens.
    m_pve->sweepReward = data["rewards"];
    m_pve->expReward = data["exp_items"];
    showPanel("PanelSweepReward");
    // Not part of every reply; without it the stored counter stays as it is.
    if (const Value used = data["combat_info_count"]; !used.isNone())
        m_user->attrs["combat_info"][params["bid"]][ModelPVE::ADVANCED].set("count", used);
    announce(MainEvent::PVE_COMBAT_ADVANCED_UPDATE);
    merchantsArrive(data);

    const String bid = params["bid"].toText();
    const int index = params["index"].toInt(), times = params["num"].toInt();
    // One sweep counts as many fights as it ran: with num 10, the daily combat task rises by 10.
    // An advanced sweep raises the daily advanced task by 10 as well.
    ModelTask::addDaily(ModelTask::COMBAT, times);
    if (params["type"] == ModelPVE::ADVANCED) {
        ModelTask::addDaily(ModelTask::COMBAT_ADVANCED, times);
        m_task->updateCombatmaintimesadvance(bid, index, times);
        m_task->updateCombatmainadvance(bid, index, times);
    } else {
        m_task->updateTask(bid, index, times);
    }
    // Comes last, as the tags depend on the task progress recorded above.
    m_task->checkAllTag(); // Refreshes the menu too.
}

void CommandGame::bought(const Value& reply)
{
    constexpr bool kTellsGains = true;
    m_user->setData(reply["data"]["syn_data"], kTellsGains);
    root()->buysellSound();
    toast(kBoughtText);
    announce(MainEvent::UPDATE_HEAD);
    // Hands on the whole reply, so listeners can also read the parameters of the purchase.
    announce(MainEvent::SHOP_BUY_COMPLETE, reply);
}

void CommandGame::sold(const Value& reply)
{
    m_user->setData(reply["data"]["syn_data"]);
    root()->buysellSound();
    announce(MainEvent::SELL_ITEM_COMPLETE);
    announce(MainEvent::UPDATE_HEAD);
}

void CommandGame::thiefCaught(const Value& reply)
{
    const Value data = reply["data"];
    // Leaves before the local state is touched, so an empty reply changes nothing.
    if (data.isEmpty())
        return; // The box comes back with the next city.
    constexpr bool kForgets = true;
    m_game->setLocalSneak(kForgets);
    // Must run before setData: once the new state is stored, there is no difference left to show
    // as a reward.
    const Value rewards = m_user->getRewards(data["syn_data"]); // Against what the player had.
    m_user->setData(data["syn_data"]);
    m_user->attrs.set("thief", data["thief"]);
    if (!rewards.isEmpty())
        showRewardWindow(rewards);
    announce(MainEvent::UPDATE_HEAD);
}

void CommandGame::giftTaken(const Value& reply)
{
    const Value data = reply["data"];
    // An empty reply brings no new state, so neither the user nor the display is changed.
    if (data.isEmpty())
        return;
    m_user->setData(data["syn_data"]);
    // Written before the status event, whose listeners need to know which star rewards are taken.
    m_user->attrs.set("combat_star_reward", data["combat_star_reward"]);
    announce(MainEvent::UPDATE_HEAD);
    announce(MainEvent::PVE_GET_GIFT_STATUS);
}

// The line-up window opened by SHOW_EMBATTLE stays up until the server has confirmed the save.
void CommandGame::pvpTeamSaved(const Value&) { closePanel("PanelEmbattle"); }

void CommandGame::mineTeamSaved(const Value& reply)
{
    // The new mine state and the button flag are in place before the event asks the search screen
    // to redraw.
    m_user->attrs.set("grave", reply["data"]["grave"]);
    model<ModelGraveOre>().openFindingPanelBtnStatus = true;
    closePanel("PanelEmbattle");
    announce(MainEvent::GRAVEORE_UPDATE_MAINFIND);
}
