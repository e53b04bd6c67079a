#pragma once

#include "game/manager/EffectManager.h"

// Plays a row of the effect table in the parent; a place in the row counts from the point. It takes no
// touches. Null when the table lacks it.
inline Ref<Node> addEffect(const String& id, Container& parent, Point at = {})
{
    const Value record = EffectManager::instance().getAttrs(id);
    if (!record.isRecord())
        return nullptr;
    record.set("par", &parent);
    record.set("x", at.x + record["x"].toNumber(0));
    record.set("y", at.y + record["y"].toNumber(0));
    const Ref<Node> effect = EffectManager::instance().addEffectOne(record);
    if (effect)
        effect->setTouchable(false);
    return effect;
}

// The same for an effect of the package "ui", with the further keys of its record.
inline Ref<Node> addUiEffect(const String& id, Container& parent, const Value& record)
{
    record.set("id", id);
    record.set("rid", "ui");
    record.set("par", &parent);
    const Ref<Node> effect = EffectManager::instance().addEffectOne(record);
    if (effect)
        effect->setTouchable(false);
    return effect;
}
