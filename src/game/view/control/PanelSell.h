#pragma once

#include "game/base/PanelBase.h"

class EquipData;

// Offers to sell at once all items that are good for nothing else: those of ModelGame::sells.
class PanelSell final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

private:
    void addItems(const std::vector<Ref<EquipData>>& items, double listHeight);
    void sold(const Value& data);
};
