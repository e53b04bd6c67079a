#pragma once

#include "game/base/PanelBase.h"

// Asks before a star-up or a rank-up of the selected hero, and says what it costs.
class PanelRoleStarRankUp final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;

private:
    void initStarUp();
    void initRankUp();
    void initFrame(int title, const String& change, double height, std::string_view confirmed);
    Ref<Node> addCost(const String& id, int count);
};
