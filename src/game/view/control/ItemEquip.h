#pragma once

#include "game/base/ItemBase.h"

// The cell of an item or currency. Its data is an EquipData.
class ItemEquip : public ItemBase {
public:
    ItemEquip();
};
