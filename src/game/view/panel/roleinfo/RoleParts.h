#pragma once

#include "game/manager/BusListeners.h"
#include "platform/display/Geometry.h"

class AvatarData;
class Container;
class EquipData;
class ItemEquip;
class ItemIcon;

// What the hero screens share.
namespace role {

Ref<ItemEquip> addItemCell(Container& parent, const Ref<EquipData>& item, Point corner); // Without the count.
Ref<ItemIcon> addHeroCell(
    Container& parent, const Ref<AvatarData>& hero, Point corner); // With stars and level.

constexpr int kOnce = 0, kForEver = -1;
Value looping(int loop); // As the changes of an effect.

// One mark for each level; they rise one after the other and fade.
void addLevelMarks(Container& parent, int count, Point start, double rise);

String fragmentOf(const AvatarData& hero); // The item's id.
double expShare(const AvatarData& hero); // Of what its level needs, from 0 to 1.
bool isFullyGrown(const AvatarData& hero); // At the level cap, with a full bar.

}
