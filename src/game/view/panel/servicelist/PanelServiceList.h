#pragma once

#include "game/base/PanelBase.h"

// Chooses the zone to play in: on the left the player's own zones and groups of ten, on the right the zones
// of the selected row.
class PanelServiceList final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_TOP; }
    void init() override;
    void clear() override;

    void updateBg(int index = 0, bool isUpdate = false); // With isUpdate the right side shows that group.

private:
    void fillGroups();
};
