#include "game/view/panel/task/ModelTask.h"

#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/ModelManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Clock.h"

namespace {

constexpr int kQuests = 12, kDailyQuests = 15; // Functions of the unlock table.

constexpr std::string_view kMainKinds[] = { "battle_main", "combat_main", "combat_main_times",
    "battle_main_advanced", "combat_main_advanced", "combat_main_times_advanced", "wager_use", "rank_up_use",
    "avatar_num", "avatar_num_rank", "avatar_unlock", "level_up_v" };
constexpr std::string_view kDailyKinds[]
    = { "combat", "combat_advanced", "skill_up", "wager_use", "vip_sweep", "lunch", "supper", "midnight_food",
          "pve_cycle", "pvp", "horcrux_exp", "universe_use", "gold_buy", "hell", "grave" };

ModelUser& user() { return *ModelManager::instance().getModel<ModelUser>(); }
ModelGame& game() { return *ModelManager::instance().getModel<ModelGame>(); }

// The frontier is [chapter id, stage index].
bool isChapterLeft(const Value& frontier, const String& chapter)
{
    return ModelPVE::battleId2Int(frontier[0].toText()) > ModelPVE::battleId2Int(chapter);
}

// A stage key is the chapter id, "#" and the stage's index.
bool isStageCleared(const Value& frontier, const String& stageKey)
{
    const String chapter = stageKey.substr(0, 3);
    if (isChapterLeft(frontier, chapter))
        return true;
    const size_t mark = stageKey.find('#');
    return ModelPVE::battleId2Int(frontier[0].toText()) == ModelPVE::battleId2Int(chapter)
        && mark != String::npos && Value(stageKey.substr(mark + 1)).toInt() < frontier[1].toInt();
}

int heroesOfRank(int rank)
{
    int count = 0;
    for (const auto& [id, hero] : user().avatars.entries())
        count += hero["rank"].toInt() >= rank;
    return count;
}

}

bool ModelTask::getTaskIsComplete(const String& kind) const
{
    constexpr int kStep = 0, kProgress = 1, kIsOpen = 2;
    const Value record = user().task[kind];
    const Value config = game().cfg_Task[kind];
    const Value step = config["content"][record[kStep]];
    if (step.isNone() || user().lv < config["unlock_lv"].toInt() || record[kIsOpen].toInt() == 0)
        return false;

    const Value need = step["need"];
    const Value target = need[0];
    const int count = (need.isList() ? need[1] : need).toInt();
    const bool isElite = kind.ends_with("_advanced");
    const Value frontier = user().attrs[isElite ? "combat_advanced" : "combat"];
    const bool isCounted = record[kProgress].toInt() >= count;

    if (kind == "avatar_unlock")
        return user().avatars.has(target);
    if (kind == "avatar_num_rank")
        return !user().avatars.isEmpty() && heroesOfRank(target.toInt()) >= count;
    if (kind == "battle_main" || kind == "battle_main_advanced")
        return isChapterLeft(frontier, target.toText());
    if (kind == "combat_main")
        return isStageCleared(frontier, target.toText());
    if (kind == "combat_main_advanced")
        return isChapterLeft(frontier, target.toText().substr(0, 3))
            || (isStageCleared(frontier, target.toText()) && isCounted);
    return isCounted;
}

bool ModelTask::getEverydayTaskIsComplete(const String& kind) const
{
    constexpr int kCounter = 0, kIsClaimed = 1;
    const Value record = user().attrs["everyday_task"][kind];
    const Value config = game().cfg_EverydayTask[kind];
    if (!game().onLine || record.isNone() || config.isNone() || user().lv < config["unlock_lv"][0].toInt()
        || record[kIsClaimed].toInt() == 1 || !user().getUnlock(kDailyQuests))
        return false;
    if (kind == "vip_sweep" || kind == "mon_card")
        return user().vip_Lv >= config["unlock_lv"][1].toInt();
    if (kind == "lunch" || kind == "supper" || kind == "midnight_food") {
        const int hour = Clock::calendar(game().serverTime).hour;
        return hour >= config["hour"][0].toInt() && hour < config["hour"][1].toInt();
    }
    return std::ranges::find(kDailyKinds, kind) != std::end(kDailyKinds)
        && record[kCounter].toInt() >= config["need"].toInt();
}

bool ModelTask::checkTaskIsComplete() const
{
    return user().getUnlock(kQuests)
        && std::ranges::any_of(kMainKinds, [this](auto kind) { return getTaskIsComplete(String(kind)); });
}

bool ModelTask::checkEverytaskIsComplete() const
{
    return user().getUnlock(kDailyQuests) && std::ranges::any_of(kDailyKinds, [this](auto kind) {
        return getEverydayTaskIsComplete(String(kind));
    });
}

void ModelTask::checkAllTag() const
{
    DispatchManager& bus = DispatchManager::instance();
    const bool isClaimable = checkTaskIsComplete() || checkEverytaskIsComplete();
    bus.dispatch(MainEvent::UPDATE_TAG, Value::record({ { "id", TAG_TASK }, { "tag", isClaimable } }));
    bus.dispatch(MainEvent::UPDATE_MENU_TAG);
}

bool ModelTask::isOpen(const String& kind) const
{
    constexpr int kIsOpen = 2;
    return user().getUnlock(kQuests) && user().lv >= game().cfg_Task[kind]["unlock_lv"].toInt()
        && user().task[kind][kIsOpen].toInt() != 0;
}

void ModelTask::addProgress(const String& kind, const String& battleId, int index, int times)
{
    constexpr int kStep = 0, kProgress = 1;
    const Value record = user().task[kind];
    const Value step = game().cfg_Task[kind]["content"][record[kStep]];
    if (step["need"][0] == battleId + "#" + std::to_string(index))
        record.set(kProgress, record[kProgress].toInt() + times);
}

void ModelTask::updateTask(const String& type, int index, int times) const
{
    addProgress("combat_main_times", type, index, times);
}

void ModelTask::updateCombatmainadvance(const String& id, int index, int times) const
{
    if (isOpen("combat_main_advanced"))
        addProgress("combat_main_advanced", id, index, times);
}

void ModelTask::updateCombatmaintimesadvance(const String& id, int index, int times) const
{
    if (isOpen("combat_main_times_advanced"))
        addProgress("combat_main_times_advanced", id, index, times);
}
