/*
 * Turns the pop-up's requests and the TASK_DONE event into server calls, and applies the replies
 * to the user's data, the rows and the tutorial. A reply first stores the new quest record; then
 * list() or claimed() builds rows from it with ModelTask. ModelTask::task is the same array that
 * the list shows, so a claim can change single rows in place. When the list shows something else,
 * a claim goes through list() instead.
 */
#include "game/view/panel/task/CommandTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/task/ModelTask.h"
#include "game/view/panel/task/PanelTask.h"
#include "game/view/panel/task/ServerTask.h"

namespace {

constexpr int kLockedText = 30141;

}

void CommandTask::init() { m_listeners.add(MainEvent::TASK_DONE, { this, &CommandTask::claim }); }

void CommandTask::clear()
{
    // The user model may be gone by now, hence findModel. The flag that claimed() sets lasts until
    // the pop-up closes.
    if (const auto user = findModel<ModelUser>())
        user->isTaskVipUp = false;
    CommandBase::clear();
    announce(MainEvent::UPDATE_MENU_TAG);
}

void CommandTask::viewMessage(const String& action, const Value& data)
{
    if (action == "task_info")
        server<ServerTask>()->send_task_info(action, data);
    else if (action == "task_done")
        server<ServerTask>()->send_task_done(action, data);
    else if (action == "change")
        changeTab(data["index"].toInt());
}

void CommandTask::changeTab(int tab)
{
    const auto panel = view<PanelTask>();
    // The tap has already moved the selection, so a locked tab has to put it back. tableIndex is
    // not touched.
    if (tab == ModelTask::kDailyTab && !userModel().getUnlock(ModelTask::kDailyQuests)) {
        toast(msg(kLockedText, { systemConstant("unlock")[ModelTask::kDailyQuests][0] }));
        panel->_tabBar->setSelectedIndex(ModelTask::kMainTab);
        return;
    }
    model<ModelTask>().tableIndex = tab;
    if (tab == ModelTask::kDailyTab)
        panel->showEverydayTask();
    else
        panel->showTask();
}

void CommandTask::serverMessage(const String& action, const Value& reply)
{
    // Stored before the rows are built, since ModelTask::mainRow() reads step and progress from
    // this record.
    if (const Value record = reply["data"]["task"]; record.isRecord())
        userModel().task = record;
    if (action == "task_info")
        list();
    else if (action == "task_done")
        claimed(reply["params"]["type"], reply["data"]["syn_data"]);
}

void CommandTask::serverFailed(const String& action, const Value&)
{
    // A tutorial cannot go on without rows; the record that we have will do.
    if (action == "task_info" && view() && model<ModelGuide>().isGuide())
        list();
}

void CommandTask::list()
{
    const auto panel = view<PanelTask>();
    if (!panel)
        return;
    panel->checkTag();
    if (panel->showsDaily())
        return;
    // The model and the list must hold the same array: claimed() compares them by identity through
    // shows().
    model<ModelTask>().task = ModelTask::mainRows();
    panel->bind(model<ModelTask>().task);
}

void CommandTask::claimed(const Value& kind, const Value& delta)
{
    ModelTask& quests = model<ModelTask>();
    const auto panel = view<PanelTask>();
    if (!userModel().getUnlock(ModelTask::kDailyQuests))
        quests.tableIndex = ModelTask::kMainTab;
    if (panel && panel->shows(quests.task))
        updateRows(*panel, kind);
    else
        list();
    showRewardWindow(userModel().getRewards(delta));
    userModel().isTaskVipUp = true;
    quests.checkAllTag();
    if (panel)
        panel->checkTag();
    // Kept before setData() applies the reward, so that a level gained by it can be noticed below.
    const int lv = userModel().lv;
    userModel().setData(delta);
    announce(MainEvent::UPDATE_HEAD);
    if (const auto open = view<PanelTask>()) {
        open->showOpenTabs();
        if (userModel().lv != lv)
            updateLevelRows(*open);
    }

    if (!view())
        userModel().isTaskVipUp = false; // The pop-up's closing, which ends it, is past.
    else if (model<ModelGuide>().isGuide())
        model<ModelGuide>().nextGuide();
}

// The others keep what they show until the next opening.
void CommandTask::updateLevelRows(PanelTask& panel)
{
    const Value rows = model<ModelTask>().task;
    for (const char* kind : { ModelTask::LEVEL_UP, ModelTask::LEVEL_UP_V }) {
        if (const int place = ModelTask::placeOf(rows, kind); place >= 0)
            panel.updateItem(ModelTask::mainRow(kind), place);
    }
    ModelTask::renumber(rows);
}

void CommandTask::updateRows(PanelTask& panel, const Value& claimedKind)
{
    const Value rows = model<ModelTask>().task;
    for (const Value& row : rows.items()) {
        const Value next = ModelTask::mainRow(row["type"].toText());
        // A quest that was not claimed keeps its row while it has a step on offer. A row without
        // one is removed below, claimed or not.
        if (next && row["type"] != claimedKind)
            continue;
        // The next step of the claimed quest takes over the place if it can be claimed at once,
        // say at 12 of 10. At 3 of 10 the row is removed and added anew.
        if (next && next["current_num"].toInt() >= next["need_num"].toInt()) {
            panel.updateItem(next, panel.getItemIndex(row));
            continue;
        }
        panel.removeItem(row);
        if (next)
            panel.addItem(next);
    }
    // Rows fresh from mainRow() have no selectindex yet, and a removal shifts the places of the
    // others.
    ModelTask::renumber(rows);
}
