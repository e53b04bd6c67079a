#pragma once

#include "game/base/ItemBase.h"

// A past battle; its data is {sign, time, rank} and both players under their uids.
class ItemPVPRecord final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;

private:
    void addSide(const String& uid, double x, int label, uint32_t color);
    void addRankChange(int change);
    void addAge();
};
