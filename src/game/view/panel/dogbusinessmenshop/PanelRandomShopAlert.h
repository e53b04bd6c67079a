#pragma once

#include "game/base/PanelBase.h"

// Tells that a merchant has arrived or a dragon has joined, as ModelRandomShop says. A tap closes it.
class PanelRandomShopAlert final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_TOP; }
    void init() override;

private:
    void addVisitor();
};
