#pragma once

#include "game/base/ItemBase.h"

// The card of a rival; its data is {uid, name, lv, vip_lv, rank, power, team}.
class ItemPVPFight final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;

private:
    void addFigure();
    void showTeam() const;
    void challenge() const;
};
