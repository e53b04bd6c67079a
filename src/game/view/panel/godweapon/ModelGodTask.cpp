#include "game/view/panel/godweapon/ModelGodTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"

bool ModelGodTask::checkTaskByGidCanGet(const String& gid) const
{
    const Value state = userModel().god_task[gid];
    const Value step = gameModel().cfg_godTask[gid][state[0].toInt()];
    if (state.isNone() || step.isNone())
        return false;
    return state[1].toInt() >= (step["type"] == "avatar_num" ? step["need"] : step["need"][1]).toInt();
}

bool ModelGodTask::checkTaskByGidIsFinish(const String& gid) const
{
    return userModel().god_task[gid][0].toInt() >= 1;
}
