/*
 * Queues the effect files picked from a manifest with the game's asset manager; it starts no load
 * itself.
 */
#include "game/manager/ParticleManager.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/file/Assets.h"

ParticleManager& ParticleManager::instance()
{
    static ParticleManager manager;
    return manager;
}

void ParticleManager::initLoad(const Value& _assets, const std::vector<String>& _checkArr)
{
    const auto game = findModel<ModelGame>();
    // Without a game model or its asset manager the request is dropped, not kept.
    if (!game || !game->assetManager)
        return;
    for (const String& address : Tools::getAssetsArr(_assets, _checkArr))
        game->assetManager->enqueue(address);
}
