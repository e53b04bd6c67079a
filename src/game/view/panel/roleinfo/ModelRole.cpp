/*
 * Keeps the hero selection in step with the player's data: it fills and sorts the two hero lists,
 * finds a hero's place in them, and replaces `select` with the player's current object of the same
 * id.
 */
#include "game/view/panel/roleinfo/ModelRole.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/SkillData.h"

namespace {

constexpr int kSkillFunction = 100;

}

void ModelRole::initRoleList()
{
    list = userModel().getAvatars(true, "self");
    lock = userModel().getAvatarLock(true, false, "lock");
    std::ranges::stable_sort(list, ModelUser::isShownBefore);
    std::ranges::stable_sort(lock, ModelUser::isShownBefore);
}

int ModelRole::getIndex(std::string_view id) const
{
    const auto place = std::ranges::find_if(list, [&](const auto& hero) { return hero->id == id; });
    return place == list.end() ? -1 : static_cast<int>(place - list.begin());
}

bool ModelRole::checkSkillTag(const String& aid) const
{
    const ModelUser& user = userModel();
    const Value rule = systemConstant("skilltip");
    if (aid.empty() || !rule["open_tip"] || !user.getUnlock(kSkillFunction) || !user.attrs["skill_point_add"]
        || user.getSkillPoints() < rule["skill_number"].toInt())
        return false;
    const auto hero = user.getAvatarById(aid);
    // With a limit of 5 and a player at level 30, a hero at 25 can still get the dot, and one at
    // 24 cannot.
    if (!hero || user.lv - hero->lv > rule["hero_level"].toInt())
        return false;
    return std::ranges::any_of(hero->getSkills(),
        [&](const auto& skill) { return !skill->isMax && !skill->isLock && skill->lv < hero->lv; });
}

void ModelRole::reselect()
{
    selectOld = select;
    // A hero that the player does not have leaves `select` as it was, so it does not become null
    // here.
    if (const auto fresh = select ? userModel().getAvatarById(select->id) : nullptr)
        select = fresh;
}

void ModelRole::dropPreview()
{
    addExp = 0;
    reselect();
}
