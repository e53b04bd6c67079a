/*
 * Carries the gold exchange between panel and server. A view message becomes a request, and the
 * reply first updates the player's data and then the panel, because the panel redraws from that
 * data. An exchange keeps the panel's buttons locked from request to answer, while claiming a box
 * does not touch them.
 */
#include "game/view/panel/goldbuy/CommandGoldBuy.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/view/panel/goldbuy/PanelGoldBuy.h"
#include "game/view/panel/goldbuy/ServerGoldBuy.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

constexpr double kRewardDelaySeconds = 0.8; // The box opens first.

}

void CommandGoldBuy::viewMessage(const String& action, const Value& data)
{
    if (action == "goldbuy") {
        // Locked until exchanged() or serverFailed() unlocks it, so a second press cannot send
        // another request meanwhile.
        view<PanelGoldBuy>()->setBtn(/*touchable*/ false);
        server<ServerGoldBuy>()->send_buyGold(action, data);
    } else if (action == "getreward") {
        server<ServerGoldBuy>()->send_getReward(action, data);
    }
}

void CommandGoldBuy::serverMessage(const String& action, const Value& reply)
{
    if (!findModel<ModelUser>())
        return;
    if (action == "goldbuy")
        exchanged(reply);
    else if (action == "getreward")
        claimed(reply);
}

void CommandGoldBuy::serverFailed(const String& action, const Value&)
{
    if (const auto screen = view<PanelGoldBuy>(); screen && action == "goldbuy")
        screen->setBtn(/*touchable*/ true);
}

void CommandGoldBuy::exchanged(const Value& reply)
{
    const Value data = reply["data"];
    ModelUser& user = userModel();
    ModelTask::addDaily(ModelTask::GOLD_BUY, reply["params"]["type"].toInt());
    SoundManager::instance().playSound(Config::SOUND_MONEF_FALL);
    user.setData(data["syn_data"]);
    announce(MainEvent::UPDATE_HEAD);
    if (!data["gold_buy_count"].isNone())
        user.attrs.set("gold_buy_count", data["gold_buy_count"]);

    if (const auto screen = view<PanelGoldBuy>()) {
        // Comes after gold_buy_count is stored, since update_count reads the count back from the
        // player's attrs.
        screen->update_count(/*withBar*/ true);
        screen->setBtn(/*touchable*/ true);
        screen->showEffect(data["res"]["0"]["n"].toInt());
    }
}

void CommandGoldBuy::claimed(const Value& reply)
{
    const Value data = reply["data"];
    ModelUser& user = userModel();
    // Built before setData applies the same syn_data, so getRewards still meets the player as he
    // was before the claim.
    const Value rewards = Value::record({ { "data", user.getRewards(data["syn_data"]) } });
    user.setData(data["syn_data"]);
    announce(MainEvent::UPDATE_HEAD);
    // Must precede update_count, whose boxes read gold_buy_gift to tell claimed from reached.
    if (!data["gold_buy_gift"].isNone())
        user.attrs.set("gold_buy_gift", data["gold_buy_gift"]);

    const auto show = [rewards] { announce(MainEvent::SHOW_REWARD, rewards); };
    const auto screen = view<PanelGoldBuy>();
    // Without a panel there is no opening box to wait for, so the rewards are announced at once.
    if (!screen) {
        show();
        return;
    }
    screen->update_count(/*withBar*/ false);
    screen->showboxEff(reply["params"]["num"].toInt());
    delayedCall(kRewardDelaySeconds, show, { .owner = screen.get() });
}
