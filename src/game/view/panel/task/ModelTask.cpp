/*
 * Decides which quests can be claimed and counts progress on the device between replies. Answers
 * are worked out at each call from the user's records and the configuration tables, so they are as
 * fresh as those. The checks per kind feed the checks over all listed kinds, and checkAllTag()
 * passes their result to the menu. The progress methods write straight into the user's records,
 * which is why they can be const or static here.
 */
#include "game/view/panel/task/ModelTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/StageKey.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"

namespace {

// The kinds that checkTaskIsComplete() goes through. LEVEL_UP is not among them, so it does not
// raise the tag.
constexpr std::string_view kMainKinds[] = { ModelTask::BATTLE_MAIN, ModelTask::COMBAT_MAIN,
    ModelTask::COMBAT_MIAN_TIMES, ModelTask::BATTLE_MAIN_ADVANCED, ModelTask::COMBAT_MAIN_ADVANCED,
    ModelTask::COMBAT_MAIN_TIMES_ADVANCED, ModelTask::WAGER_USE_, ModelTask::RANK_UP_USE,
    ModelTask::AVATAR_NUM, ModelTask::AVATAR_NUM_RANK, ModelTask::AVATAR_UNLOCK, ModelTask::LEVEL_UP_V };
// Used twice: checkEverytaskIsComplete() goes through these kinds, and getEverydayTaskIsComplete()
// accepts a counter only for a kind listed here.
constexpr std::string_view kDailyKinds[] = { ModelTask::COMBAT, ModelTask::COMBAT_ADVANCED,
    ModelTask::SKILL_UP, ModelTask::WAGER_USE, ModelTask::VIP_SWEEP, ModelTask::LUNCH, ModelTask::SUPPER,
    ModelTask::MIDNIGHT_FOOD, ModelTask::PVE_CYCLE, ModelTask::PVP, ModelTask::HORCRUX, ModelTask::UNIVERSE,
    ModelTask::GOLD_BUY, ModelTask::HELL, ModelTask::GRAVE };

// The frontier is [chapter id, stage index].
bool isChapterLeft(const Value& frontier, const String& chapter)
{
    return ModelPVE::battleId2Int(frontier[0].toText()) > ModelPVE::battleId2Int(chapter);
}

// The frontier's index is the number of stages cleared in its chapter: with 3, the stages 0, 1 and
// 2 are cleared and 3 is not. Stages of earlier chapters are all cleared; a negative index is not,
// unless its chapter is left.
bool isStageCleared(const Value& frontier, const StageKey& stage)
{
    return isChapterLeft(frontier, stage.chapter)
        || (ModelPVE::battleId2Int(frontier[0].toText()) == ModelPVE::battleId2Int(stage.chapter)
            && stage.index >= 0 && stage.index < frontier[1].toInt());
}

int heroesOfRank(int rank)
{
    int count = 0;
    for (const auto& [id, hero] : userModel().avatars.entries())
        count += hero["rank"].toInt() >= rank;
    return count;
}

}

bool ModelTask::getTaskIsComplete(const String& kind) const
{
    const Value record = userModel().task[kind];
    const Value config = gameModel().cfg_Task[kind];
    const Value step = config["content"][record[kStep]];
    // There is no step when the record's step number has no entry in the table, so such a quest
    // cannot be claimed.
    if (step.isNone() || userModel().lv < config["unlock_lv"].toInt() || record[kIsOpen].toInt() == 0)
        return false;

    // The need is either a list of target and count or a bare count: [target, 5] gives the count
    // 5, and a plain 30 gives 30 with no target.
    const Value need = step["need"];
    const Value target = need[0];
    const int count = (need.isList() ? need[1] : need).toInt();
    const bool isElite = kind.ends_with("_advanced");
    // The elite battles have a frontier of their own, chosen by the kind's suffix.
    const Value frontier = userModel().attrs[isElite ? "combat_advanced" : "combat"];
    const bool isCounted = record[kProgress].toInt() >= count;

    if (kind == AVATAR_UNLOCK)
        return userModel().avatars.has(target);
    // Without the first test, a count of 0 would pass for a player who has no heroes.
    if (kind == AVATAR_NUM_RANK)
        return !userModel().avatars.isEmpty() && heroesOfRank(target.toInt()) >= count;
    if (kind == BATTLE_MAIN || kind == BATTLE_MAIN_ADVANCED)
        return isChapterLeft(frontier, target.toText());
    if (kind == COMBAT_MAIN)
        return isStageCleared(frontier, StageKey::parse(target.toText()));
    // Leaving the chapter is enough. Within it, the stage must be cleared and the counter full:
    // for 3 wins on stage 2, a frontier index of 4 with 2 wins counted is not complete.
    if (kind == COMBAT_MAIN_ADVANCED) {
        const StageKey stage = StageKey::parse(target.toText());
        return isChapterLeft(frontier, stage.chapter) || (isStageCleared(frontier, stage) && isCounted);
    }
    return isCounted;
}

bool ModelTask::getEverydayTaskIsComplete(const String& kind) const
{
    const Value record = userModel().attrs["everyday_task"][kind];
    const Value config = gameModel().cfg_EverydayTask[kind];
    // Conditions common to all daily kinds come first, so the branches below test only what is
    // special to each.
    if (!gameModel().onLine || record.isNone() || config.isNone()
        || userModel().lv < config["unlock_lv"][0].toInt() || record[kIsClaimed].toInt() == 1
        || !userModel().getUnlock(kDailyQuests))
        return false;
    // These two have no counter here; the VIP level in the second place of unlock_lv decides.
    if (kind == VIP_SWEEP || kind == MON_CARD)
        return userModel().vip_Lv >= config["unlock_lv"][1].toInt();
    if (kind == LUNCH || kind == SUPPER || kind == MIDNIGHT_FOOD)
        return isServed(config["hour"]);
    return std::ranges::find(kDailyKinds, kind) != std::end(kDailyKinds)
        && record[kCounter].toInt() >= config["need"].toInt();
}

bool ModelTask::checkTaskIsComplete() const
{
    return userModel().getUnlock(kQuests)
        && std::ranges::any_of(kMainKinds, [this](auto kind) { return getTaskIsComplete(String(kind)); });
}

bool ModelTask::checkEverytaskIsComplete() const
{
    return userModel().getUnlock(kDailyQuests) && std::ranges::any_of(kDailyKinds, [this](auto kind) {
        return getEverydayTaskIsComplete(String(kind));
    });
}

void ModelTask::checkAllTag() const
{
    const bool isClaimable = checkTaskIsComplete() || checkEverytaskIsComplete();
    announceTag(TAG_TASK, isClaimable);
    announce(MainEvent::UPDATE_MENU_TAG);
}

// A quest without a record is left alone, so no record is created for one that the player lacks. A
// missing counter starts from 0.
void ModelTask::addDaily(std::string_view kind, int times)
{
    if (const Value record = userModel().attrs["everyday_task"][kind]; record.isList())
        record.set(kCounter, record[kCounter].toNumber(0) + times);
}

bool ModelTask::isOpen(const String& kind) const
{
    return userModel().getUnlock(kQuests) && userModel().lv >= gameModel().cfg_Task[kind]["unlock_lv"].toInt()
        && userModel().task[kind][kIsOpen].toInt() != 0;
}

// Counts only when the battle's stage is the very one that the current step names; a win elsewhere
// changes nothing. The sum is not capped at the need: 4 and 3 more wins make 7 even if 5 are asked
// for.
void ModelTask::addProgress(const String& kind, const String& battleId, int index, int times)
{
    const Value record = userModel().task[kind];
    const Value step = gameModel().cfg_Task[kind]["content"][record[kStep]];
    if (StageKey::parse(step["need"][0].toText()) == StageKey { battleId, index })
        record.set(kProgress, record[kProgress].toNumber(0) + times);
}

void ModelTask::updateTask(const String& type, int index, int times) const
{
    addProgress(COMBAT_MIAN_TIMES, type, index, times);
}

// This kind needs a full counter as well as a cleared stage while the chapter is not left, so its
// wins must be counted.
void ModelTask::updateCombatmainadvance(const String& id, int index, int times) const
{
    if (isOpen(COMBAT_MAIN_ADVANCED))
        addProgress(COMBAT_MAIN_ADVANCED, id, index, times);
}

// For this kind getTaskIsComplete() looks at the counter alone.
void ModelTask::updateCombatmaintimesadvance(const String& id, int index, int times) const
{
    if (isOpen(COMBAT_MAIN_TIMES_ADVANCED))
        addProgress(COMBAT_MAIN_TIMES_ADVANCED, id, index, times);
}
