#pragma once

#include "game/base/PanelBase.h"

// The heroes, to be fed the bag's selected experience item. Closing it sends what they were fed.
class PanelBaglRoleListExp final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void close_Click(Event& event) override;
};
