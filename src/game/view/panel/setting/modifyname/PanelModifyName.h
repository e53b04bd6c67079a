#pragma once

#include "game/base/PanelBase.h"

class C_InputBox;

// Asks for the player's new name. The first one is free.
class PanelModifyName final : public PanelBase {
public:
    PanelModifyName();
    ~PanelModifyName() override;

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;

private:
    void addField();
    void addCost();
    void focusChanged(Event& event);
    void confirm();

    Ref<C_InputBox> m_input;
};
