#include "game/view/panel/godweapon/ModelGodMain.h"

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"
#include "game/view/layer/game/ModelGame.h"

Value ModelGodMain::getAllGodConfig()
{
    if (m_config.isNone()) {
        if (const auto game = ModelManager::instance().getModel<ModelGame>())
            m_config = game->cfg_SystemSimple["god"];
    }
    return m_config;
}

std::vector<String> ModelGodMain::getAvatarGodsByAId(const String& aid) const
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    const auto user = ModelManager::instance().getModel<ModelUser>();
    if (!game || !user || aid.starts_with('W'))
        return {};
    const Value owned = user->attrs["god"];
    std::vector<String> ids;
    for (const Value& god : game->cfg_Avatar[aid]["gods"].items()) {
        if (owned.has(god))
            ids.push_back(god.toText());
    }
    return ids;
}

int ModelGodMain::getGodMaxLvByAId(const String& aid) const
{
    int highest = 0;
    if (const auto user = ModelManager::instance().getModel<ModelUser>()) {
        for (const String& god : getAvatarGodsByAId(aid))
            highest = std::max(highest, user->attrs["god"][god].toInt());
    }
    return highest;
}
