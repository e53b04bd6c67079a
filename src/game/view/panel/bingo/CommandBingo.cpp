/*
 * Turns the screen's actions into server requests, and the replies into changes of the player's
 * state and of the open panel. A reply is routed by the same action name that its request was sent
 * under. The panel may have closed by the time a reply arrives, so the state is stored either way
 * and only the drawing depends on the panel. The place of takeState in each handler matters,
 * because it overwrites the old state that some of them compare with.
 */
#include "game/view/panel/bingo/CommandBingo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/panel/bingo/ModelBingo.h"
#include "game/view/panel/bingo/PanelBingo.h"
#include "game/view/panel/bingo/ServerBingo.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

constexpr int kScoreText = 35121;
constexpr int kTreasureNotice = 3;

// Replaces only what the reply brings: without a library, or with a state that isn't a list, the
// player keeps the old one.
void takeState(const Value& data)
{
    ModelUser& user = userModel();
    if (const Value library = data["universe_libs"])
        user.attrs.set("universe_libs", library);
    if (data["universe"].isList())
        user.attrs.set("universe", data["universe"]);
    user.setData(data["syn_data"]);
}

void showStanding(PanelBingo& screen, const Value& data)
{
    model<ModelBingo>().addScore = 0; // A collect that opened no reward window has left an older standing.
    screen.setRankAndJifen(data["user_rank"].toInt(), data["user_score"].toInt());
}

// Of a play or a redraw.
void showHand(PanelBingo& screen, const Value& data, PanelBingo::Pulse pulse)
{
    // The gain is taken against the score the model holds before the new standing is passed on.
    // Going from 100 to 120 announces 20, and an equal or lower score announces nothing.
    const int score = data["user_score"].toInt(), before = model<ModelBingo>().score;
    if (score > before)
        toast(msg(kScoreText, { score - before }));
    showStanding(screen, data);
    screen.updateRewardName(data["reward"], pulse, data["mul"].toInt());
    announce(MainEvent::BINGO_UPDATE_TOPREWARD, data);
    screen.updateBtnEff();
}

}

void CommandBingo::init()
{
    m_listeners.add(MainEvent::BINGO_RESET_ONE, { this, &CommandBingo::redrawAsked });
    m_listeners.add(MainEvent::PAY_UPDATE, { this, &CommandBingo::paid });
    m_listeners.add(MainEvent::BINGO_UPDATE_BTN, { this, &CommandBingo::cardTurns });
}

void CommandBingo::clear()
{
    CommandBase::clear();
    announce(MainEvent::UPDATE_MENU_TAG);
}

void CommandBingo::redrawAsked(const Value& data)
{
    // Sent through viewMessage, so a redraw asked for by event takes the same route as the
    // screen's own requests.
    viewMessage("send_resetone", Value::record({ { "_index", data["index"] } }));
}

void CommandBingo::paid(const Value&)
{
    if (const auto screen = view<PanelBingo>())
        screen->updateOnPay();
}

void CommandBingo::cardTurns(const Value& data)
{
    if (const auto screen = view<PanelBingo>())
        screen->updateBtn(data["boo"].toBool());
}

// A play sends an empty record unless it is paid in coins, which adds the type "coin". The shop
// and rule actions send nothing to the server and only announce an event, yet they too stop here
// when there is no sender.
void CommandBingo::viewMessage(const String& action, const Value& data)
{
    ServerBingo* const sender = server<ServerBingo>();
    if (!sender)
        return;
    if (action == "send_getinfo")
        sender->send_get_info(action, Value::record());
    else if (action == "send_getrank")
        sender->send_get_rank(action, Value::record());
    else if (action == "send_getuse")
        sender->send_get_use(
            action, data["iscoin"] ? Value::record({ { "_type", "coin" } }) : Value::record());
    else if (action == "send_resetone")
        sender->send_get_useone(action, data);
    else if (action == "send_getreward")
        sender->send_get_reward(action, Value::record());
    else if (action == "bingo_show_shop")
        announce(MainEvent::SHOW_SHOP, Value::record({ { "type", "shop_box" } }));
    else if (action == "bingo_show_rule")
        announce(MainEvent::SHOW_WEB, Value::record({ { "address", Config::ADDRESS_UNIVERSE } }));
}

void CommandBingo::serverMessage(const String& action, const Value& reply)
{
    // The handlers use the model without checking, so a reply that finds none is dropped here.
    if (!findModel<ModelBingo>())
        return;
    if (action == "send_getinfo")
        informed(reply["data"]);
    else if (action == "send_getrank")
        ranked(reply["data"]);
    else if (action == "send_getuse")
        played(reply["data"]);
    else if (action == "send_resetone")
        redrawn(reply);
    else if (action == "send_getreward")
        collected(reply);
}

void CommandBingo::informed(const Value& data)
{
    takeState(data);
    const auto screen = view<PanelBingo>();
    if (!screen)
        return;
    // Shown without showHand, so opening the screen gives no toast for a score earned earlier.
    showStanding(*screen, data);
    screen->updateRewardName(data["reward"], PanelBingo::Pulse::Off, data["mul"].toInt());
    screen->followState();
    announce(MainEvent::BINGO_UPDATE_TOPREWARD, data);
}

void CommandBingo::ranked(const Value& data)
{
    model<ModelBingo>().maxRank = data["universe_max_rank"].toInt();
    if (const auto screen = view<PanelBingo>())
        screen->showrank(data["all_rank"]);
}

void CommandBingo::played(const Value& data)
{
    // The play counts towards the daily task even when the panel has closed since.
    ModelTask::addDaily(ModelTask::UNIVERSE);
    model<ModelTask>().checkAllTag();
    takeState(data);
    const auto screen = view<PanelBingo>();
    // Announced after takeState, so a listener that looks up the player's hand finds the new one.
    if (screen)
        announce(MainEvent::BINGO_SHOWREWARD, Value::record({ { "data", data } }));
    announce(MainEvent::UPDATE_HEAD);
    if (!screen)
        return;
    screen->setPlaybtn();
    screen->updateFreeTimes();
    showHand(*screen, data, PanelBingo::Pulse::On);
}

void CommandBingo::redrawn(const Value& reply)
{
    const Value data = reply["data"];
    // Has to be worked out before takeState, because ModelBingo::hand reads the stored state,
    // which still holds the hand before the redraw.
    const bool isBetter = BingoHand(data["universe"]).improves(ModelBingo::hand());
    takeState(data);
    const auto screen = view<PanelBingo>();
    if (screen)
        announce(MainEvent::BINGO_RESET_ONEUI, reply);
    announce(MainEvent::UPDATE_HEAD);
    if (!screen)
        return;
    showHand(*screen, data, isBetter ? PanelBingo::Pulse::On : PanelBingo::Pulse::Off);
}

void CommandBingo::collected(const Value& reply)
{
    const Value data = reply["data"];
    BarrageManager::instance().checkNoticeBarrage(kTreasureNotice, reply);
    const Value rewards = userModel().getRewards(data["syn_data"]); // Against what the player had.
    ModelBingo& bingo = model<ModelBingo>();
    // The new standing is left in the model before the reward window opens, and isn't passed to
    // the panel here. The next showStanding clears addScore if it is still set.
    bingo.addScore = data["add_score"].toInt();
    bingo.user_rank = data["user_rank"].toInt();
    bingo.user_score = data["user_score"].toInt();
    const auto screen = view<PanelBingo>();
    if (screen)
        showRewardWindow(rewards);
    // Stored only now, since the rewards above are found by comparing with the old holdings.
    takeState(data);
    announce(MainEvent::UPDATE_HEAD);
    if (!screen) {
        bingo.addScore = 0; // The next screen asks for the standing itself.
        return;
    }
    screen->setPlaybtn();
    announce(MainEvent::BINGO_RESET);
    screen->updateRewardName();
    announce(MainEvent::BINGO_UPDATE_TOPREWARD, data);
    screen->updateBtnEff();
    PanelBingo::advanceTutorial();
}
