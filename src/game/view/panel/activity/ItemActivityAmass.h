#pragma once

#include "game/base/ItemBase.h"

// A tier with its rewards. Its data is a row of ModelActivity::getGiftAll.
class ItemActivityAmass final : public ItemBase {
public:
    static constexpr double kWidth = 533;

    void init() override;
    double width() const override { return kWidth; }
    double height() const override { return m_height; }

private:
    void addTitle(int state);

    double m_height = 0;
};
