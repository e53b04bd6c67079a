#pragma once

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"
#include "game/view/layer/game/ModelGame.h"

// Where the records find the configuration and the player. Both models stand as long as the game runs.
struct Tables {
    static ModelGame& game() { return *ModelManager::instance().getModel<ModelGame>(); }
    static ModelUser& user() { return *ModelManager::instance().getModel<ModelUser>(); }
    static Value system(std::string_view key) { return game().cfg_SystemSimple[key]; }
};
