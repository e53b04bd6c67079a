#pragma once

#include "game/base/PanelBase.h"

class GodScrollSpriteRole;

// The artifacts of the hero on the hero screen, owned or not, with the ways into the hall.
class PanelGodMain final : public PanelBase {
public:
    PanelGodMain();
    ~PanelGodMain() override;

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;

private:
    void addBanner(const String& heroName, const Value& records);
    void addButtons();
    void showButtons(const Value& record);
    void openHall(int tab);

    Ref<GodScrollSpriteRole> m_cards;
    Ref<C_Button> m_star, m_recast, m_summon;
};
