#pragma once

#include "game/base/PanelBase.h"

class C_InputBox;

// Asks for the name of the new role, and suggests one.
class PanelSelectNameInput final : public PanelBase {
public:
    PanelSelectNameInput();
    ~PanelSelectNameInput() override;

    std::string_view type() const override { return PANEL_TOP; }
    void init() override;

private:
    void addFigure();
    void suggest();
    void confirm();

    Ref<C_InputBox> m_input;
    Ref<C_TextField> m_notice;
};
