#pragma once

#include "game/base/PanelBase.h"

// All heroes, two to a row: those ready to be recruited, the player's own, then those with some fragments.
class PanelRoleList final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_TWO; }
    void init() override;

    void bind(const Value& rows); // See CommandRoleList::buildRows().
};
