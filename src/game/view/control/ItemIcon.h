#pragma once

#include "game/base/ItemBase.h"

// The portrait cell of a hero or monster. Its data is an AvatarData or a WarriorData.
class ItemIcon : public ItemBase {
public:
    ItemIcon();

    void showStarAndLv(bool isStar1 = true, bool isLv = true); // Adds the stars and a badge with the level.
};
