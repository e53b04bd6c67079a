#include "game/view/panel/roleinfo/ModelRole.h"

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"

void ModelRole::initRoleList()
{
    const ModelUser& user = *ModelManager::instance().getModel<ModelUser>();
    list = user.getAvatars(true, "self");
    lock = user.getAvatarLock(true, false, "lock");
    std::stable_sort(list.begin(), list.end(), ModelUser::isShownBefore);
    std::stable_sort(lock.begin(), lock.end(), ModelUser::isShownBefore);
}

int ModelRole::getIndex(std::string_view id) const
{
    const auto place
        = std::find_if(list.begin(), list.end(), [&](const auto& hero) { return hero->id == id; });
    return place == list.end() ? -1 : static_cast<int>(place - list.begin());
}
