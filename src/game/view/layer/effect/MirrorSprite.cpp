#include "game/view/layer/effect/MirrorSprite.h"

#include "game/utils/Tools.h"
#include "platform/display/Image.h"

namespace {

void tint(Image& picture, const Value& attrs)
{
    if (const Value color = attrs["c"]; !color.isNone())
        picture.setColor(static_cast<uint32_t>(color.toInt()));
    for (int corner = 0; corner < 4; ++corner) {
        if (const Value color = attrs["vc" + std::to_string(corner)]; !color.isNone())
            picture.setCornerColor(corner, static_cast<uint32_t>(color.toInt()));
        if (const Value alpha = attrs["va" + std::to_string(corner)]; !alpha.isNone())
            picture.setCornerAlpha(corner, alpha.toNumber(1));
    }
}

}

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
    picture->setPivot(0, 0);
    picture->setPosition(0, 0);
    picture->setScale(1);
    picture->setRotation(0);
    tint(*picture, attrs);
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
