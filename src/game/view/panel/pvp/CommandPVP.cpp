/*
 * Carries the arena screen's wishes to the server and the replies back to the screen. viewMessage
 * turns the panel's action words into requests or main events; serverMessage picks the handler for
 * a reply by the action word it was sent under, and the models are updated before the panel
 * redraws. The rivals' cards reach this class through main events instead, by the listeners set in
 * init. ModelPVE::pvpList is shared: it holds the rivals or the ranking, whichever came last. The
 * model's pvpConfig must be filled before "init" arrives.
 */
#include "game/view/panel/pvp/CommandPVP.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pvp/ArenaParts.h"
#include "game/view/panel/pvp/ServerPVP.h"

namespace {

constexpr int kRefreshedText = 20334, kBoughtText = 20140, kRestedText = 20633, kSomeLeftText = 20703;
constexpr int kFirstRivals = 3;
// Tag of the line-up that defends in the arena; a challenge from a rival's card opens the line-up
// with tag 0 instead.
constexpr int kDefence = 1;

Value recordsOf(const Value& list)
{
    // The const fixes the handle, not the content, so push still works. Being a new list, it can
    // be cut by rivalsCame without shortening the reply's own.
    const Value records = Value::list();
    for (const Value& entry : list.items())
        if (entry.isRecord())
            records.push(entry);
    return records;
}

Value idsOf(const Value& units)
{
    const Value ids = Value::list();
    for (const Value& unit : units.items())
        ids.push(unit["id"].toText());
    return ids;
}

void takeRank(const Value& data)
{
    // A rank of 0, or none in the reply, leaves the known rank as it was.
    if (const int rank = data["current_rank"].toInt())
        userModel().current_rank = rank;
}

void takeAttribute(const Value& data, const char* key)
{
    // A key that the reply leaves out keeps its old value instead of being emptied.
    if (data.has(key))
        userModel().attrs.set(key, data[key]);
}

}

void CommandPVP::init()
{
    ModelPVE& pve = model<ModelPVE>();
    // The model serves other battles too, so its type and seats are set for the arena before a
    // list is asked for.
    pve.type = ModelPVE::PVP;
    pve.sex = ModelPVE::kAnySex;
    pve.teamDisn = ArenaParts::seats();
    // PVP_RESET_TIME and PVP_BUY_COUNT are announced by the rivals' cards, which do not talk to
    // this command directly.
    m_listeners.add(MainEvent::PVP_UPDATE_LIST, { this, &CommandPVP::showRivals });
    m_listeners.add(MainEvent::PVP_RESET_TIME, { this, &CommandPVP::resetTime });
    m_listeners.add(MainEvent::PVP_BUY_COUNT, { this, &CommandPVP::buy });
    m_listeners.add(MainEvent::PAY_UPDATE, { this, &CommandPVP::paid });
}

void CommandPVP::viewMessage(const String& action, const Value& data)
{
    if (!server())
        return;
    if (action == "init")
        begin();
    else if (action == "change")
        fetch(data["index"].toInt());
    else if (action == "refresh")
        server<ServerPVP>()->send_Refersh(action, Value::record());
    else if (action == "pvp_buy")
        askToBuy();
    else if (action == "embattle")
        announce(MainEvent::SHOW_EMBATTLE,
            Value::record(
                { { "type", ModelPVE::PVP }, { "team", ArenaParts::seats() }, { "tag", kDefence } }));
    else if (action == "shop")
        announce(MainEvent::SHOW_SHOP, Value::record({ { "type", "shop_pvp" } }));
    else if (action == "help")
        announce(MainEvent::SHOW_WEB, Value::record({ { "address", Config::ADDRESS_PVP } }));
}

void CommandPVP::begin()
{
    // Comes before the request, because the footer built when the rivals arrive reads pvpMax.
    countChallenges();
    fetch(PanelPVP::Challenge);
}

void CommandPVP::countChallenges()
{
    ModelPVE& pve = model<ModelPVE>();
    const int vip = userModel().vip_Lv;
    // At VIP level 0 the table is not consulted. A base of 5 and a bonus of 2 give a pvpMax of 7.
    const double bonus = vip > 0 ? gameModel().cfg_Vip[vip]["pvp_count"].toNumber(0) : 0;
    pve.pvpMax = numberToInt(pve.pvpConfig["pvp_count"].toNumber(0) + bonus);
}

void CommandPVP::paid(const Value&)
{
    // A payment may have changed the VIP level, so the maximum is worked out again before the
    // panel shows it.
    countChallenges();
    if (const auto panel = view<PanelPVP>())
        panel->updateCount(/*flag*/ true);
}

void CommandPVP::fetch(int tab)
{
    // Dereferenced without a check: calls come by way of viewMessage, which has already returned
    // if there is no server.
    ServerPVP& sender = *server<ServerPVP>();
    // Uses the same sender as a refresh but under the word "change", so the reply goes to
    // rivalsCame and not to othersCame.
    if (tab == PanelPVP::Challenge)
        sender.send_Refersh("change", Value::record({ { "myteam", userModel().getEmbattleId() } }));
    else if (tab == PanelPVP::Ranking)
        sender.send_Rank("rank", Value::record());
    else if (tab == PanelPVP::Records)
        sender.send_Record("record", Value::record());
}

void CommandPVP::askToBuy()
{
    // This is the panel's way to buy, which asks the player first. The event from a card goes
    // straight to buy, as the card has already asked.
    if (model<ModelPVE>().isPvpBuy())
        ArenaParts::askToBuy({ this, [this] { buy(); } });
    else
        toast(kSomeLeftText);
}

void CommandPVP::buy(const Value&)
{
    if (const auto sender = server<ServerPVP>())
        sender->send_BuyCount("pvp_buy", Value::record());
}

void CommandPVP::resetTime(const Value&)
{
    server<ServerPVP>()->send_ResetTime("reset_time", Value::record());
}

void CommandPVP::showRivals(const Value&) { show(PanelPVP::Challenge, recordsOf(model<ModelPVE>().pvpList)); }

// The player may have gone on to another tab meanwhile.
void CommandPVP::show(PanelPVP::Tab tab, const Value& list)
{
    // If the screen is gone the list is dropped here, but what the handler stored in the models
    // stays.
    if (const auto panel = view<PanelPVP>(); panel && panel->selectedTab() == tab)
        panel->bind(list);
}

void CommandPVP::serverMessage(const String& action, const Value& reply)
{
    const Value data = reply["data"];
    if (action == "change")
        rivalsCame(data);
    else if (action == "refresh")
        othersCame(data);
    else if (action == "rank")
        rankingCame(data);
    else if (action == "record")
        recordsCame(data);
    else if (action == "pvp_buy")
        bought(data);
    else if (action == "reset_time")
        rested(data);
}

// Failures of the other actions change nothing: after a failed refresh the present rivals stay on
// the screen.
void CommandPVP::serverFailed(const String& action, const Value&)
{
    // An empty tab, rather than the rows of the tab before.
    if (action == "change")
        show(PanelPVP::Challenge, Value::list());
    else if (action == "rank")
        show(PanelPVP::Ranking, Value::list());
    else if (action == "record")
        show(PanelPVP::Records, Value::list());
}

void CommandPVP::rivalsCame(const Value& data)
{
    ModelUser& user = userModel();
    ModelPVE& pve = model<ModelPVE>();
    // Must be read before takeRank, which may fill in the rank and so hide a first visit.
    const bool isFirstVisit = user.current_rank == 0;
    // The two rows of the team become two lists of ids as text. A reply without a team leaves the
    // stored line-up alone.
    if (const Value team = data["my_team"]; team.isList())
        user.storeLineUp({ ModelPVE::PVP, kDefence }, Value::list({ idsOf(team[0]), idsOf(team[1]) }));
    takeRank(data);
    pve.pvpList = recordsOf(data["pk_ranks"]);
    // Erases from the end, so of five rivals the first three stay. othersCame shows as many as the
    // server sent.
    while (pve.pvpList.size() > kFirstRivals)
        pve.pvpList.erase(pve.pvpList.size() - 1);
    if (isFirstVisit && view()) { // Without the screen the seats are another battle's.
        pve.signType = kDefence;
        // A newcomer's arena line-up is taken from the one for normal battles.
        user.setEmbattleId(user.getEmbattleId(ModelPVE::NORMAL), ModelPVE::PVP);
    }
    showRivals();
}

void CommandPVP::othersCame(const Value& data)
{
    takeRank(data);
    model<ModelPVE>().pvpList = recordsOf(data["pk_ranks"]);
    showRivals();
    toast(kRefreshedText);
}

void CommandPVP::rankingCame(const Value& data)
{
    ModelPVE& pve = model<ModelPVE>();
    // Takes the place of the rivals in the model; going back to their tab fetches them again.
    pve.pvpList = recordsOf(data["rank_list"]);
    // Indexes start at 0 and places at 1, so the first entry gets the mark for place 1.
    // ItemPVPRank shows it as the reward.
    for (int place = 0; place < pve.pvpList.size(); ++place)
        pve.pvpList[place].set("mark", pve.getRankGiftMark(place + 1));
    show(PanelPVP::Ranking, pve.pvpList);
}

void CommandPVP::recordsCame(const Value& data)
{
    const Value records = recordsOf(data["pvp_record"]), latestFirst = Value::list();
    // Walks backwards to turn the order round: with three records the indexes are 2, 1, 0, and an
    // empty list skips the loop.
    for (int index = records.size(); index-- > 0;)
        latestFirst.push(records[index]);
    show(PanelPVP::Records, latestFirst);
}

void CommandPVP::bought(const Value& data)
{
    // The new counts are stored first, since updateCount below reads them from the user's
    // attributes.
    takeAttribute(data, "pvp_count");
    takeAttribute(data, "pvp_buy_count");
    userModel().setData(data["syn_data"]);
    announce(MainEvent::UPDATE_HEAD);
    toast(kBoughtText);
    if (const auto panel = view<PanelPVP>())
        panel->updateCount(/*flag*/ true);
}

void CommandPVP::rested(const Value& data)
{
    userModel().attrs.set("pvp_cd_time", data["pvp_cd_time"]);
    userModel().setData(data["syn_data"]);
    // Needs the new pvp_cd_time set above, from which the panel reckons the cool-down.
    if (const auto panel = view<PanelPVP>())
        panel->updateTime();
    announce(MainEvent::UPDATE_HEAD);
    toast(kRestedText);
}
