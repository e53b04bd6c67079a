/*
 * Connects the activity panel with the server and the stored player data. viewMessage turns the
 * panel's wishes into requests; serverMessage stores the records from the reply, hands out rewards
 * and then refreshes the panel, in this order, so that the panel draws from new data. The panel
 * may be closed before a reply comes, so the replies look it up again and do without it if it is
 * gone. The login gift also holds the tutorial between request and answer.
 */
#include "game/view/panel/activity/CommandActivity.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/control/Rewards.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "game/view/panel/activity/PanelActivity.h"
#include "game/view/panel/activity/ServerActivity.h"
#include "game/view/panel/rank/ModelRank.h"

namespace {

// A reply without this kind, or with a plain value in its place, leaves the stored record as it
// was.
void takeRecord(const Value& data, const String& kind)
{
    if (const Value record = data[kind]; record.isRecord() || record.isList())
        userModel().attrs.set(kind, record);
}

}

void CommandActivity::init()
{
    m_listeners.add(MainEvent::ACTIVITY_CHANGE, { this, &CommandActivity::tabChosen });
    m_listeners.add(MainEvent::PAY_UPDATE, { this, &CommandActivity::amountsChanged });
}

void CommandActivity::clear()
{
    // The announcement comes after the base class has cleaned up, so this command's own listeners
    // are out of the way.
    CommandBase::clear();
    announce(MainEvent::UPDATE_MENU_TAG);
}

void CommandActivity::tabChosen(const Value& tab)
{
    if (const auto hub = view<PanelActivity>())
        hub->updateTxt(tab);
}

// Serves both a payment and the reply about spending. The tag is announced even with the panel
// closed, as others may show it.
void CommandActivity::amountsChanged(const Value&)
{
    if (const auto hub = view<PanelActivity>())
        hub->updateCost();
    announce(MainEvent::ACTIVITY_UPDATE_TAG);
}

void CommandActivity::viewMessage(const String& action, const Value& data)
{
    ServerActivity* const sender = server<ServerActivity>();
    if (action == "chess") {
        showPanel("PanelChess");
    } else if (action == "showactivity") {
        view<PanelActivity>()->bind(data["arr"]);
    } else if (action == "pay") {
        announce(MainEvent::BREAK_PAY);
    } else if (action == "spend_gift") {
        sender->send_spend_gift(action, Value::record());
    } else if (action == "amass_login_gift") {
        // The hold must be released by both outcomes, serverMessage and serverFailed; otherwise
        // the tutorial would stay blocked.
        if (ModelGuide* const tutorial = PanelActivity::tutorial())
            tutorial->wait();
        sender->send_amass_login_gift(action, data);
    } else if (action == "amass_buy_gift") {
        sender->send_amass_buy_gift(action, data);
    } else if (action == "get_amass_cost_info") {
        sender->send_amass_cost_info(action, Value::record());
    } else if (action == "get_consume_cost_info") {
        sender->send_get_rank(action, data);
    } else if (action == "getRankReward") {
        sender->send_getRankReward(action, data);
    }
}

void CommandActivity::serverMessage(const String& action, const Value& reply)
{
    const Value data = reply["data"];
    if (action == "spend_gift") {
        giftCame(ModelActivity::kSpendGift, data);
    } else if (action == "amass_login_gift") {
        giftCame(ModelActivity::kLogin, data);
        if (ModelGuide* const tutorial = PanelActivity::tutorial()) {
            // Released before moving on, so that the hold doesn't carry over to the next step.
            tutorial->noWait();
            tutorial->nextGuide();
        }
    } else if (action == "amass_buy_gift") {
        // The reply doesn't name its kind, so the record it contains decides. With both present
        // kRecharge wins; with neither the kind is empty, and giftCame then leaves the panel
        // alone.
        const char* const other = data[ModelActivity::kSpending] ? ModelActivity::kSpending : "";
        giftCame(data[ModelActivity::kRecharge] ? ModelActivity::kRecharge : other, data);
    } else if (action == "get_amass_cost_info") {
        takeRecord(data, ModelActivity::kSpending);
        amountsChanged();
    } else if (action == "get_consume_cost_info") {
        rankingCame(data);
    } else if (action == "getRankReward") {
        takeRecord(data, ModelActivity::kRanking);
        Rewards::receive(data["syn_data"]);
        // The box to animate is known from the request's own parameters, which come back with the
        // reply.
        if (const auto hub = view<PanelActivity>())
            hub->updateBoxEffect(reply["params"]["gift_id"].toInt());
    }
}

void CommandActivity::serverFailed(const String& action, const Value&)
{
    // Releases the hold without advancing, so the player stays on the same step and can try again.
    if (ModelGuide* const tutorial = PanelActivity::tutorial(); tutorial && action == "amass_login_gift")
        tutorial->noWait();
    const auto hub = view<PanelActivity>();
    if (hub && action == "get_consume_cost_info")
        hub->initShow(); // The other activities do without the ranking.
}

void CommandActivity::rankingCame(const Value& data)
{
    // Stored before the panel is looked up, so the ranking is kept even if the panel has closed.
    takeRecord(data, ModelActivity::kRanking);
    const auto hub = view<PanelActivity>();
    if (!hub)
        return;
    ModelRank& ranking = model<ModelRank>();
    // Rank and score are taken over separately. A missing one keeps its former value, while a 0
    // counts as an answer.
    if (!data["user_rank"].isNone())
        ranking.currentRank = data["user_rank"].toInt();
    if (!data["user_score"].isNone())
        ranking.currentScore = data["user_score"].toInt();
    // Comes last, since it draws with the values set above.
    hub->initShow();
}

void CommandActivity::giftCame(const String& kind, const Value& data)
{
    takeRecord(data, kind);
    Rewards::receive(data["syn_data"]);
    // Each kind has its own part of the panel to redraw, and the shared button update follows for
    // all of them. Rewards and the tag don't depend on the panel.
    if (const auto hub = view<PanelActivity>(); hub && !kind.empty()) {
        if (kind == ModelActivity::kSpendGift)
            hub->updateNum();
        else if (kind == ModelActivity::kLogin)
            hub->updateLoginGift();
        else
            hub->updateAmassBuyGift(kind);
        hub->updateGetBtn(kind);
    }
    announce(MainEvent::ACTIVITY_UPDATE_TAG);
}
