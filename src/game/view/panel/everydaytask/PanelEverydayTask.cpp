/*
 * Lists the day's quests. init() ties the panel to its command and server and requests the rows at
 * once; they arrive later through bind(), which shows them as ItemEverydayTask rows in a fixed
 * area.
 */
#include "game/view/panel/everydaytask/PanelEverydayTask.h"

#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/panel/everydaytask/CommandEverydayTask.h"
#include "game/view/panel/everydaytask/ItemEverydayTask.h"
#include "game/view/panel/everydaytask/ServerEverydayTask.h"

namespace {

const bool isRegistered = registerPanel<PanelEverydayTask>("PanelEverydayTask");

constexpr Rect kList { 0, 0, 560, 648 };

}

void PanelEverydayTask::init()
{
    const auto command = CommandManager::instance().regsiter<CommandEverydayTask, ServerEverydayTask>(*this);
    command->viewDispatch("get_new_info", Value::record());
}

void PanelEverydayTask::bind(const Value& rows)
{
    showRows(rows, kList, [] { return Ref<ListRow>(make<ItemEverydayTask>()); });
}
