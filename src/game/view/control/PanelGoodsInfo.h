#pragma once

#include "game/base/PanelBase.h"

class AvatarData;

// Describes the goods of ModelGame::goodsData and offers to buy them.
class PanelGoodsInfo final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;

private:
    void addHead();
    // These build from y down, and answer where they end.
    double addDescription(double y);
    double addBox(const String& markup, double y, double height, double textHeight);
    double addOffer(double y);
    void addUsers(const std::vector<Ref<AvatarData>>& heroes);
    void buy();

    Value m_goods;
    String m_id;
};
