#pragma once

#include "game/base/PanelBase.h"

// A poster of the book, with a button that opens its page in the system's browser.
class PanelBookDown final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
};
