/*
 * A container for one layer of the battle screen that can sort its children by depth, show
 * floating texts and empty itself.
 */
#include "game/view/layer/fight/view/BaseSprite.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"

BaseSprite::BaseSprite(Touches touches) { setTouchable(touches == Touches::Taken); }

void BaseSprite::setFirst(Node& child) { setChildIndex(child, childCount() - 1); }

void BaseSprite::sort() { sortChildren(compareFunction); }

double BaseSprite::compareFunction(Node& a, Node& b)
{
    constexpr double kWeightOfX = 0.001;
    // The x mostly breaks ties: at y 100, x 50 gives 99.95 and x 80 gives 99.92, so the left one
    // stands in front.
    return (a.y() - kWeightOfX * a.x()) - (b.y() - kWeightOfX * b.x());
}

void BaseSprite::popText(const Value& record)
{
    if (!record["info"])
        return;
    record.set("par", this);
    EffectManager::instance().popText(record);
}

void BaseSprite::clear()
{
    offAll();
    Tools::clearChildren(this);
}
