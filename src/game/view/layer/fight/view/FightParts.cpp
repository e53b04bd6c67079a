#include "game/view/layer/fight/view/FightParts.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"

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

Ref<C_Button> addFightButton(Container& parent, const String& text, const String& skin, Point place,
    const Callback<void()>& onPress, ButtonAnchor anchor)
{
    const Ref<C_Button> button = Tools::getButton(text, skin);
    if (anchor == ButtonAnchor::Centre)
        Tools::setPivotCenter(*button);
    button->setPosition(place.x, place.y);
    button->on("triggered", [onPress](Event&) { onPress(); });
    parent.addChild(button);
    return button;
}

void discardNode(Node* node) { Tools::clearDisplayObject(node); }
