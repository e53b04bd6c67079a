/*
 * Turns the player's quest state into the rows that the quest tab shows. The state holds a pair
 * [step, progress] by artifact id; checkGodTaskCanUse makes a list of it, and rowOf joins each
 * pair with its step in cfg_godTask. A pair whose step lies beyond the chain gives no row, which
 * is how a finished quest leaves the list.
 */
#include "game/view/panel/godweapon/ModelGodTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "platform/value/Sort.h"

namespace {

Value stateOf(const String& gid)
{
    const Value state = userModel().god_task[gid];
    if (state.isNone())
        Tools::debug({ "玩家数据里面没有" + gid + "这个的任务" });
    return state;
}

}

Value ModelGodTask::checkGodTaskCanUse(const Value& state) const
{
    const Value list = Value::list();
    // Copied, so that the rows keep the counts they were made with and catchUp can compare them
    // with newer ones.
    for (const auto& [gid, pair] : state.entries())
        list.push(Value::record({ { "god_id", gid }, { "data", pair.copyValues() } }));
    return list;
}

Value ModelGodTask::getGodTaskByGodId(const String& gid) const { return gameModel().cfg_godTask[gid]; }

Value ModelGodTask::rowOf(const String& gid, const Value& state) const
{
    const Value chain = getGodTaskByGodId(gid);
    const Value step = chain[state[0].toInt()];
    if (!state.isList() || step.isNone()) {
        Tools::debug({ chain.isNone() ? "没有" + gid + "的配置" : gid + "任务全部完成" });
        return {};
    }
    const Value row = Value::record({ { "god_id", gid }, { "data", state }, { "cfg_data", step },
        { "god_own", model<ModelGodMain>().checkUserOwnGodById(gid) ? 1 : 0 } });
    // Set last, because checkTaskCanGet reads data and cfg_data from the row.
    row.set("god_get", checkTaskCanGet(row) ? 1 : 0);
    return row;
}

Value ModelGodTask::handleGodTaskArr(const Value& list) const
{
    if (list.isEmpty())
        Tools::debug({ "获取神器任务数据有问题！！" });
    const Value rows = Value::list();
    for (const Value& entry : list.items()) {
        if (const Value row = rowOf(entry["god_id"].toText(), entry["data"]))
            rows.push(row);
    }
    sortBy(rows,
        { { "god_get", SortAs::Text, SortOrder::Descending },
            { "god_id", SortAs::Text, SortOrder::Descending } });
    return rows;
}

Value ModelGodTask::getGodTaskStepCfgByGid(const Value& update) const
{
    return rowOf(update["god_id"].toText(), update["newData"]);
}

Value ModelGodTask::getreward(const String& gid, int step) const
{
    const Value rewards = Value::list();
    for (const auto& [key, amount] : getGodTaskByGodId(gid)[step]["gift"].entries())
        rewards.push(Value::record({ { "id", "god_wash" }, { "count", amount } }));
    return rewards;
}

int ModelGodTask::needOf(const Value& step)
{
    // For kOwn need is the number itself, for other types its second entry: 5 and [3, 5] both ask
    // for 5 heroes.
    return (step["type"] == kOwn ? step["need"] : step["need"][1]).toInt();
}

bool ModelGodTask::checkTaskCanGet(const Value& row) const
{
    return row["data"][1].toInt() >= needOf(row["cfg_data"]);
}

bool ModelGodTask::checkShowGodTaskTag() const
{
    // The rows to claim are sorted to the front, so the first speaks for all.
    return handleGodTaskArr(checkGodTaskCanUse(userModel().god_task))[0]["god_get"].toBool();
}

bool ModelGodTask::checkTaskByGidCanGet(const String& gid) const
{
    const Value state = stateOf(gid);
    return state && rowOf(gid, state)["god_get"];
}

// The step number moves on with a claim: [1, 0] means that step 0 is done, [0, 7] that it is not.
bool ModelGodTask::checkTaskByGidIsFinish(const String& gid) const { return stateOf(gid)[0].toInt() >= 1; }
