#pragma once

#include "game/base/ItemBase.h"

// A row of the ranking; its data is {rank, name, portrait, border, lv, vip_lv, power, team, mark}.
class ItemPVPRank final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;

private:
    void addBadge(int rank);
};
