#pragma once

#include "game/base/PanelBase.h"
#include "game/view/panel/horcrux/RelicParts.h"

// The five relics, one a tab, and the ways to raise and to wash them.
class PanelHorcrux final : public PanelBase {
public:
    PanelHorcrux();
    ~PanelHorcrux() override;
    std::string_view type() const override { return PANEL_TWO; }
    void init() override;
    void clear() override;

    Value row() const; // Of the selected relic.
    void updateTabView(); // All of the selected relic.
    void updateLevelup(); // Its texts.
    void updateEffect(); // Its emblem, if another one shows.
    void updateTabShow(); // Which tabs are open.
    void turnPage(const Value& id);
    void showCelebration(const String& effect);
    void endCelebration();

private:
    void addControls();
    void tabsCreated(Event&);
    void tabTapped(Event&);
    void turn(int direction);
    String emblem() const;
    void showEmblem();
    void addStats();
    void openLevelup();
    void openWash();
    void totalTouched(Event& event);
    void hideTotal();

    int m_index = 0;
    Value m_openIds = Value::list();
    bool m_isTotalShown = false;
    String m_shownEmblem;
    PagingArrows m_arrows;
    Ref<Container> m_emblem, m_picture, m_texts, m_celebration;
};
