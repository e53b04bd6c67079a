#pragma once

#include "game/base/PanelBase.h"

// The ranking that ModelGame::current_rank names; that of spending also lists what its places bring.
class PanelRank final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;

    void check(); // The rows have come.
    void bind(const Value& rows);

private:
    void showTab(int tab);

    Ref<Node> m_nobody;
};
