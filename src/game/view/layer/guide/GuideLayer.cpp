/*
 * Registers the tutorial's command, server and layer with their managers on init, and takes them
 * out again on clear before the base class clears.
 */
#include "game/view/layer/guide/GuideLayer.h"

#include "game/manager/CommandManager.h"
#include "game/manager/GuideManager.h"
#include "game/view/layer/guide/CommandGuide.h"
#include "game/view/layer/guide/ServerGuide.h"

void GuideLayer::init()
{
    CommandManager::instance().regsiter<CommandGuide, ServerGuide>(*this);
    GuideManager::instance().registerLayer(*this);
}

void GuideLayer::clear()
{
    CommandManager::instance().unregister(*this);
    // A newer layer may already have registered, and must stay.
    if (GuideManager::instance().layer() == this)
        GuideManager::instance().unregister();
    Component::clear();
}
