#pragma once

#include "game/base/PanelBase.h"

// All that the player holds, on four tabs. What a tapped item is shows on a node below it.
class PanelBag final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_TWO; }
    void init() override;
    void closeNode() override;

    void bind(const Value& items);
    bool hasInfo() const { return m_hasInfo; } // False once the node begins to close.
    void showInfo();

private:
    void tell(const char* action);

    bool m_hasInfo = false;
};
