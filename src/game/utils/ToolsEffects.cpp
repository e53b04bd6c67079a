/*
 * Hands the building of armatures to the shared SkeletonManager and the clearing of effects to the
 * shared EffectManager, keeping no state here.
 */
#include "game/manager/EffectManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/Tools.h"
#include "platform/skeleton/Skeleton.h"

Ref<Skeleton> Tools::getArmature(
    const String& fileName, const String& elementName, const String& animationName)
{
    return SkeletonManager::instance().buildArmature(fileName, elementName, animationName);
}

void Tools::clearEffect(Node* effect) { EffectManager::instance().clearEffect(effect); }
