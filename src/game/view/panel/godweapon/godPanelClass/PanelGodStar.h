#pragma once

#include "game/view/panel/godweapon/godPanelClass/GodTab.h"

// The tab that raises an artifact's star, and shows its bonus now and with the next one.
class PanelGodStar final : public GodTab {
public:
    explicit PanelGodStar(PanelGodFunc& hall);
    ~PanelGodStar() override;
    void init() override;

private:
    void showPrice();
    void showStats();
    void refresh();
    void pageChanged(const Value& record);
    void raiseStar();
    void starRaised(const Value& data);
    void showNewStar(const Value& data);
    void starLights(const Value& place);
    void showEnded();

    Ref<GodImageContainer> m_cards;
    Ref<Container> m_price, m_stats;
};
