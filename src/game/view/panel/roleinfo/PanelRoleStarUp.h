#pragma once

#include "game/view/panel/roleinfo/PanelRoleResult.h"

// After a star-up: how much more the primary stats grow.
class PanelRoleStarUp final : public PanelRoleResult {
public:
    void init() override;

private:
    void addGrowth(int stat, double before, double after); // From 0.
};
