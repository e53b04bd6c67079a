/*
 * Fills the quest tab with one row per open quest and keeps it in step with the player's data.
 * showPlayersQuests has ModelGodTask turn userModel().god_task into a list, and bind makes the
 * sorted rows, or a text when there are none. Once the list is filled, a claim changes just the
 * row concerned, while catchUp fills the whole list again if a count has moved. m_rows is shared
 * with the list, so an index found in one is used for the other.
 */
#include "game/view/panel/godtask/PanelGodTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/godtask/CommandGodTask.h"
#include "game/view/panel/godtask/ItemGodTask.h"
#include "game/view/panel/godtask/ServerGodTask.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/ModelGodTask.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"

#include <map>

using namespace GodParts;

namespace {

constexpr Rect kList { 20, 12, 600, 680 };
constexpr Rect kNothing { 0, -40, kHall.x, kHall.y };
constexpr int kNoArtifactText = 22100, kAllDoneText = 22033;

std::map<String, std::pair<int, int>> progressOf(const Value& rows)
{
    // Keyed by id, so that two lists with the same counts are equal even if their order differs.
    std::map<String, std::pair<int, int>> progress;
    for (const Value& row : rows.items())
        progress[row["god_id"].toText()] = { row["data"][0].toInt(), row["data"][1].toInt() };
    return progress;
}

}

void PanelGodTask::init()
{
    m_listeners.add(MainEvent::GOD_GETAWARD_UPDATE_AFTER_SERVER, { this, &PanelGodTask::claimed });
    m_listeners.add(MainEvent::GOD_TASK_SHOWTAG, { this, &PanelGodTask::catchUp });
    CommandManager::instance().regsiter<CommandGodTask, ServerGodTask>(*this);
    showPlayersQuests();
}

void PanelGodTask::clear()
{
    m_listeners.clear();
    PanelBase::clear();
}

void PanelGodTask::showPlayersQuests()
{
    bind(model<ModelGodTask>().checkGodTaskCanUse(userModel().god_task));
}

void PanelGodTask::bind(const Value& list)
{
    if (m_nothing)
        std::exchange(m_nothing, nullptr)->removeFromParent(Disposal::Dispose);
    m_rows = model<ModelGodTask>().handleGodTaskArr(list);
    if (m_rows.isEmpty()) {
        showNothing();
        if (Tutorial::running(kQuestLesson)) // There is no row that it could point at.
            model<ModelGuide>().skipGuide();
        return;
    }
    // The lesson waits from here until the list reports that it is filled; continueLesson is the
    // other half of the pair.
    Tutorial::hold(kQuestLesson);
    setList(kList.x, kList.y, kList.width, kList.height);
    setTimeList<ItemGodTask>(m_rows, { .autoMove = false, .complete = [] { continueLesson(kQuestLesson); } });
}

void PanelGodTask::claimed(const Value& update)
{
    const int index = ModelGodMain::pageOf(m_rows, update["god_id"].toText());
    // pageOf gives 0 for an unknown id as well, so the row found must be compared with the id
    // before it is touched.
    if (m_rows.isEmpty() || m_rows[index]["god_id"] != update["god_id"])
        return;
    const Value row = model<ModelGodTask>().getGodTaskStepCfgByGid(update);
    if (getItemIndex(m_rows[index]) < 0) { // The list is not filled yet.
        showPlayersQuests();
    } else if (row["god_get"]) {
        updateItem(row, index);
    } else {
        // A next step that cannot be claimed yet comes in as a new row. index is used after that,
        // so the new row must not land before the old one. At the end of a chain row is none and
        // the old row just goes.
        if (row)
            addItem(row);
        removeItem({}, index);
        if (m_rows.isEmpty())
            showNothing();
    }
}

// A hall that opens on this tab shows it before the server has counted again.
void PanelGodTask::catchUp(const Value&)
{
    if (Tutorial::running(kQuestLesson)) // Each filling of the list is one of its steps.
        return;
    const ModelGodTask& quests = model<ModelGodTask>();
    const Value fresh = quests.handleGodTaskArr(quests.checkGodTaskCanUse(userModel().god_task));
    if (progressOf(fresh) != progressOf(m_rows))
        showPlayersQuests();
}

void PanelGodTask::showNothing()
{
    clearList();
    const int text = model<ModelGodMain>().checkOwnGodNum() == 0 ? kNoArtifactText : kAllDoneText;
    m_nothing = Place::label(*this, msg(text), kNothing, { .align = "center" });
}
