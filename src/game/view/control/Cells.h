#pragma once

#include "platform/display/Container.h"

// An ItemEquip, ItemReward, ItemIcon or ItemHead on top of a parent that is on the stage. It is built, and so
// has its size, when this returns.
template <class Cell> Ref<Cell> placeCell(Container& parent, const Value& data, Point corner = {})
{
    const auto cell = make<Cell>();
    cell->setPosition(corner.x, corner.y);
    parent.addChild(cell);
    cell->setData(data);
    return cell;
}
