#include "game/view/layer/barrage/BarrageManager.h"

BarrageManager& BarrageManager::instance()
{
    static BarrageManager manager;
    return manager;
}
