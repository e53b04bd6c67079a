#pragma once

#include "game/base/ItemBase.h"

// The card of one of ModelShop's goods.
class ItemShop final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;

private:
    void addPrice(Container& parent);
    void tapped();
};
