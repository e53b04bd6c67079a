#pragma once

#include "game/view/panel/godweapon/godPanelClass/GodTab.h"

// The tab that trades an artifact for another one, with a wipe from the old card to the new.
class PanelGodCast final : public GodTab {
public:
    explicit PanelGodCast(PanelGodFunc& hall);
    ~PanelGodCast() override;
    void init() override;
    void unlock() override;

private:
    void showCards();
    void showPrice();
    void pageChanged(const Value&);
    void ask();
    void recast();
    void recastDone(const Value& data);
    void wipe(const Value& playMc);
    void wipeEnded();

    Ref<Container> m_back, m_front, m_price;
    Ref<GodImageContainer> m_cards;
    Ref<Container> m_edge; // Rises with the wipe.
};
