/*
 * Passes a claim from the quest rows on to the server and spreads the reply. The reply goes into
 * the user model first, then to the listeners, and last come the reward window and the tutorial.
 */
#include "game/view/panel/godtask/CommandGodTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/godtask/ServerGodTask.h"
#include "game/view/panel/godweapon/ModelGodTask.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"

void CommandGodTask::init() { m_listeners.add(MainEvent::GOD_GETAWARD, { this, &CommandGodTask::claim }); }

void CommandGodTask::claim(const Value& data)
{
    server<ServerGodTask>()->send_godTask_done("god_task_done", data);
}

void CommandGodTask::serverMessage(const String&, const Value& reply)
{
    const auto quests = findModel<ModelGodTask>();
    const Value data = reply["data"];
    if (!quests || !data.isRecord())
        return;
    const String gid = reply["params"]["gid"].toText();
    // The model must be up to date before the announcements, since listeners may read it. The
    // reward is looked up by the step in the request's parameters, not by the new state of the
    // task.
    userModel().god_task = data["task"];
    userModel().setData(data["syn_data"]);
    announce(MainEvent::GOD_GETAWARD_UPDATE_AFTER_SERVER,
        Value::record({ { "god_id", gid }, { "newData", data["task"][gid] } }));
    announce(MainEvent::GOD_UPDATE_STONE);
    announce(MainEvent::GOD_TASK_SHOWTAG);
    showRewardWindow(quests->getreward(gid, reply["params"]["step"].toInt()));
    Tutorial::advance(GodParts::kQuestLesson);
}
