/*
 * Hands children on to an inner container and masks the whole, so that callers add to it as to a
 * plain container.
 */
#include "game/view/layer/effect/MaskSprite.h"

MaskSprite::MaskSprite(const Value& attrs)
{
    // The base method is named because the override here would add m_content to itself.
    Container::addChildAt(m_content, 0);
    const Ref<Node> mask(attrs["mask"].as<Node>());
    if (!mask)
        return;
    // A pivot of 10 at scale 2 lies 20 from the mask's corner.
    const double x = mask->pivotX() * mask->scaleX(), y = mask->pivotY() * mask->scaleY();
    setPivot(x, y);
    m_content->setPosition(x, y);
    mask->setPivot(0, 0);
    setMask(mask);
}

void MaskSprite::addChild(Ref<Node> child) { m_content->addChild(std::move(child)); }

void MaskSprite::addChildAt(Ref<Node> child, int index) { m_content->addChildAt(std::move(child), index); }

void MaskSprite::clear()
{
    const Ref<Node> self(this);
    removeFromParent(Disposal::Dispose);
    setMask(nullptr);
}

bool MaskSprite::perform(NodeAction action)
{
    if (action != NodeAction::Clear)
        return Container::perform(action);
    clear();
    return true;
}
