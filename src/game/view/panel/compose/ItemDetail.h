#pragma once

#include "game/base/ItemBase.h"

// A stage that drops an item: {b: chapter, c: stage, type: mode}. A tap leads there, if the player has come
// that far.
class ItemDetail final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;

private:
    bool isReachable() const;
    void tapped();
};
