/*
 * Builds the lists of units and dragons that can be shown, and draws random units from them.
 * Heroes are filtered from the unit list, so they meet the same conditions. The lists don't follow
 * later changes of the configuration, but bans are asked for at each draw and take effect at once.
 */
#include "game/view/layer/single/SingleTools.h"

#include "game/base/Shorthand.h"
#include "game/data/WarriorConfig.h"
#include "game/data/WarriorData.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/single/SingleLocalStore.h"

#include <set>

namespace {

// Bounds the search, which would otherwise not end when every unit is banned.
constexpr int kRedraws = 100;

std::vector<String> findUnits()
{
    // The set drops an id that stands in both tables and leaves the list sorted.
    std::set<String> ids;
    for (const Value& table : { gameModel().cfg_Avatar, gameModel().cfg_Warrior })
        for (const String& id : table.keys()) {
            const auto config = WarriorData::getConfig(id);
            if (config && !config->skills.empty() && SkeletonManager::hasRes(config->res))
                ids.insert(id);
        }
    return { ids.begin(), ids.end() };
}

std::vector<String> findHeroes()
{
    std::vector<String> ids = SingleTools::getWarriorIdList();
    // Works on a copy; the shared unit list keeps its monsters.
    std::erase_if(ids, [](const String& id) { return !id.starts_with('A'); });
    return ids;
}

std::vector<String> findDragons()
{
    // Sorted by hand, since no set does it here as in findUnits.
    std::vector<String> ids = gameModel().cfg_Dragon.keys();
    std::erase_if(ids, [](const String& id) { return !SkeletonManager::hasRes(id); });
    std::ranges::sort(ids);
    return ids;
}

// Up to 101 draws in all: one, then 100 more while the result is banned. After that a banned id is
// returned all the same, so callers can't rely on the ban. With 3 ids the index is drawn from 0 to
// 2.
String drawUnbanned(const std::vector<String>& ids)
{
    if (ids.empty())
        return {};
    const auto draw = [&ids] { return ids[Tools::getRandom(0, static_cast<int>(ids.size()) - 1)]; };
    String id = draw();
    for (int i = 0; i < kRedraws && SingleLocalStore::instance().checkWarriorBan(id); ++i)
        id = draw();
    return id;
}

}

const std::vector<String>& SingleTools::getWarriorIdList()
{
    static const std::vector<String> warriorIdList = findUnits();
    return warriorIdList;
}

const std::vector<String>& SingleTools::getAvatarList()
{
    static const std::vector<String> avatarIdList = findHeroes();
    return avatarIdList;
}

const std::vector<String>& SingleTools::getDragonIdList()
{
    static const std::vector<String> dragonIdList = findDragons();
    return dragonIdList;
}

String SingleTools::getRandomWarriorId() { return drawUnbanned(getWarriorIdList()); }

String SingleTools::getRandomAvatarId() { return drawUnbanned(getAvatarList()); }
