#pragma once

#include "game/base/ItemBase.h"

// A reward {id, count}: its icon, which describes itself while it is pressed, its name and its count.
class ItemShowGifts final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;
};
