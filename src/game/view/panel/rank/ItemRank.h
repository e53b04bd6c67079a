#pragma once

#include "game/base/ItemBase.h"

// A place of a ranking: who holds it, {rank, name, portrait, border, vip_lv, lv, score}, or what it brings,
// {index, reward}.
class ItemRank final : public ItemBase {
public:
    static constexpr double kWidth = 525, kHeight = 180;

    void init() override;
    double width() const override { return kWidth; }
    double height() const override { return m_height; }

private:
    void addBanner(int place);
    void addRewards();
    void addPlayer();
    void addStanding();
    void addCampaignRow(int place);

    double m_height = kHeight;
};
