/*
 * Makes battle effects from their table rows, writing parent and optional place into the record
 * before the node is created, and clears nodes that are done with.
 */
#include "game/view/layer/fight/view/FightParts.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"

Ref<Node> addFightEffect(const String& id, Container& parent, std::optional<Point> place)
{
    EffectManager& effects = EffectManager::instance();
    const Value record = effects.getAttrs(id);
    record.set("par", &parent);
    if (place) {
        record.set("x", place->x);
        record.set("y", place->y);
    }
    return effects.addEffectOne(record);
}

void discardNode(Node* node) { Tools::clearDisplayObject(node); }
