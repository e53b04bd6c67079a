#pragma once

#include "game/base/ItemBase.h"

// A row of the hero list: up to two {hero, index}, or without any the separator.
class ItemBigRoleList final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;
};
