/*
 * Clones the picture of the node in the record and moves the clone's transform onto this sprite,
 * which then can be moved, scaled or faded as a whole. Without a node it stays empty.
 */
#include "game/view/layer/effect/MirrorSprite.h"

#include "game/utils/Tools.h"
#include "platform/display/Image.h"

MirrorSprite::MirrorSprite(const Value& attrs)
    : attrs(attrs)
{
    setTouchable(false);
    const auto source = attrs["id"].as<Node>();
    if (!source)
        return;
    const Ref<Image> picture = Tools::cloneImage(*source);
    setPivot(picture->pivotX(), picture->pivotY());
    setPosition(picture->x(), picture->y());
    setScaleX(picture->scaleX());
    setScaleY(picture->scaleY());
    setRotation(picture->rotation());
    // The sprite carries these now. Left on the picture too, a scale of 2 would show as 4.
    picture->setPivot(0, 0);
    picture->setPosition(0, 0);
    picture->setScale(1);
    picture->setRotation(0);
    Tools::tint(*picture, attrs);
    addChild(picture);
}

void MirrorSprite::clear()
{
    const Ref<Node> self(this);
    offAll();
    removeFromParent(Disposal::Dispose);
}

bool MirrorSprite::perform(NodeAction action)
{
    if (action != NodeAction::Clear)
        return Container::perform(action);
    clear();
    return true;
}
