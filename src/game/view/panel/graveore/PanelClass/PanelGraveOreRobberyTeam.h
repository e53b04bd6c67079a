#pragma once

#include "game/base/PanelBase.h"

// The teams that guard a robbery target's mine, and the way to attack the first that still stands.
class PanelGraveOreRobberyTeam final : public PanelBase {
public:
    void init() override;
    std::string_view type() const override { return PANEL_THREE; }

private:
    void addHeaders();
};
