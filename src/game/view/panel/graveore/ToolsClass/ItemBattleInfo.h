#pragma once

#include "game/base/ItemBase.h"

// A robbery that the player made or suffered. Its data is {data: the report}.
class ItemBattleInfo final : public ItemBase {
public:
    static constexpr Point kSize { 550, 130 };

    void init() override;
    double width() const override { return kSize.x; }
    double height() const override { return kSize.y; }

private:
    void addHead(const Value& player);
};
