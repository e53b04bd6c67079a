/*
 * Carries daily quests between the panel, the server and the user model. Bus events become actions
 * in viewMessage(), and replies return to serverMessage(), which either settles a claim or stores
 * the fresh record and lists it. After a claim the shown list is patched in place where possible
 * and rebuilt otherwise. Both kinds of reply end by asking for the tag to be checked.
 */
#include "game/view/panel/everydaytask/CommandEverydayTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/everydaytask/PanelEverydayTask.h"
#include "game/view/panel/everydaytask/ServerEverydayTask.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

constexpr int kLaterMealPlace = 5;

}

void CommandEverydayTask::init()
{
    m_listeners.add(MainEvent::EVERYDAYTASK_GET, { this, &CommandEverydayTask::claim });
    m_listeners.add(MainEvent::EVERYTASK_UPDATE, { this, &CommandEverydayTask::fetch });
}

void CommandEverydayTask::viewMessage(const String& action, const Value& data)
{
    if (action == "get_new_info")
        server<ServerEverydayTask>()->send_everyday_task_info(action, data);
    else if (action == "get_award")
        server<ServerEverydayTask>()->send_everyday_task_done(action, data);
}

void CommandEverydayTask::serverMessage(const String& action, const Value& reply)
{
    if (action == "get_award") {
        claimed(reply["params"]["type"].toText(), reply["data"]["syn_data"]);
        if (!view())
            announce(MainEvent::EVERYTASK_UPDATE); // For the list that has taken the place of this one.
    } else {
        // A reply without a record leaves the stored one alone, and the list is then built from
        // what the model already holds.
        if (const Value record = reply["data"]["everyday_task"]; record.isRecord())
            userModel().attrs.set("everyday_task", record);
        list();
    }
    announce(MainEvent::EVERYDAYTASK_CHECK_TAG);
}

void CommandEverydayTask::list()
{
    if (const auto panel = view<PanelEverydayTask>()) {
        ModelTask& quests = model<ModelTask>();
        quests.everytask = quests.dailyRows();
        panel->bind(quests.everytask);
    }
}

void CommandEverydayTask::claimed(const String& kind, const Value& delta)
{
    // The flag is set before removeRow(), which may rebuild the list from the model.
    userModel().attrs["everyday_task"][kind].set(ModelTask::kIsClaimed, 1);
    removeRow(kind);
    const Value rewards = Value::list();
    for (const auto& [id, amount] : gameModel().cfg_EverydayTask[kind]["gift"].entries())
        rewards.push(Value::record({ { "id", id }, { "count", ModelTask::dailyAmount(kind, amount) } }));
    showRewardWindow(rewards);
    model<ModelTask>().checkAllTag();
    // The synced data goes in after the reward window has been filled, so the amounts are worked
    // out from the state in which the claim was made.
    userModel().setData(delta);
    announce(MainEvent::UPDATE_HEAD);
}

void CommandEverydayTask::removeRow(const String& kind)
{
    ModelTask& quests = model<ModelTask>();
    const auto panel = view<PanelEverydayTask>();
    // Without a panel, or with one that shows other rows than the model's, a place in the model's
    // list would not match a tile.
    if (!panel || !panel->shows(quests.everytask)) {
        list();
        return;
    }
    const int place = ModelTask::placeOf(quests.everytask, kind);
    if (place < 0)
        return;
    panel->removeItem({}, place);
    if (kind == ModelTask::LUNCH || kind == ModelTask::SUPPER) {
        // Claiming a meal may bring in the next one: at the top if it is being served now, else at
        // place 5.
        if (const Value meal = quests.nextMealRow())
            panel->addItem(meal, ModelTask::isServed(meal["hour"]) ? 0 : kLaterMealPlace);
    }
    // Comes last, as both the removal and the new meal shift the rows.
    ModelTask::renumber(quests.everytask);
}
