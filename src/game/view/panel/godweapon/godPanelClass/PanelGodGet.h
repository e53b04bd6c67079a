/*
 * Takes a summon from the order through the timed show of its reply to the next price.
 */
#pragma once

#include "game/view/panel/godweapon/godPanelClass/GodTab.h"

// The tab that summons an artifact.
class PanelGodGet final : public GodTab {
public:
    using GodTab::GodTab;
    void init() override;

private:
    void showPrice();
    void summon();
    void summoned(const Value& data);
    void reveal(const String& gid);
    void showNextPrice();

    Ref<Container> m_price;
};
