/*
 * Registers the layer with EffectManager on init and disposes of its children on clear.
 */
#include "game/view/layer/effect/EffectLayer.h"

#include "game/manager/EffectManager.h"

void EffectLayer::init() { EffectManager::instance().registerLayer(this); }

void EffectLayer::clear() { removeChildren(Disposal::Dispose); }
