#pragma once

#include "game/base/PanelBase.h"

// The player's card: who the player is, and the way to renaming, portrait, border, settings and the exit.
class PanelSetting final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;

    void updateInfoData();
    void updateHead();

private:
    void addButton(const Ref<C_Button>& button, const char* action, const Rect& box);

    Ref<Container> m_head, m_rows;
};
