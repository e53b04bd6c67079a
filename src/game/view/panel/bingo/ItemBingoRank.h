#pragma once

#include "game/base/ItemBase.h"

// A player in the ranking of the three-card draw: {rank, portrait, border, name, vip_lv, lv, score}.
class ItemBingoRank final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;

private:
    void addPlace();
    void addName();
};
