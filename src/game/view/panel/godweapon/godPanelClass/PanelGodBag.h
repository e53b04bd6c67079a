#pragma once

#include "game/view/panel/godweapon/godPanelClass/GodTab.h"

// The tab that shows the owned artifacts with their heroes, and leads on to star-up and recast.
class PanelGodBag final : public GodTab {
public:
    using GodTab::GodTab;
    void init() override;
};
