#include "game/manager/GuideManager.h"

#include "game/manager/ModelManager.h"
#include "game/view/layer/guide/ModelGuide.h"

GuideManager& GuideManager::instance()
{
    static GuideManager manager;
    return manager;
}

bool GuideManager::checkGuide(const String& group, int id) const
{
    const auto guide = ModelManager::instance().getModel<ModelGuide>();
    return guide && guide->checkGuide(group, id) == ModelGuide::kDue;
}
