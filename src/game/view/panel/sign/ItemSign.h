#pragma once

#include "game/base/ItemBase.h"

// A day of the calendar. Its data is {reward, vip_double, index}; a blank cell has none of them.
class ItemSign final : public ItemBase {
public:
    static constexpr double kSize = 109;

    void init() override;
    double width() const override { return kSize; }
    double height() const override { return kSize; }

private:
    enum class State : uint8_t { Claimed, DoublePending, Open, Ahead };
    State state() const;
    void addTile(Container& place, const String& id, int count, State state);
    void addVipBadge(int level);
    void addVeil(uint32_t color, double alpha);
    void tapped();
};
