#pragma once

#include "game/base/ItemBase.h"

// The animated figure of a hero, monster or dragon. Its data is a record {config, res}.
class ItemAvatar : public ItemBase {
public:
    ItemAvatar();

    bool isRandom = false; // A tap plays the next idle action.
};
