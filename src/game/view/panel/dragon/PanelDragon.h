#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"
#include "game/view/panel/dragon/Selfbtn.h"

// The player's dragons: a tab for each, its figure, its skill and its slots. The detail of the selected slot
// is docked below.
class PanelDragon final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_TWO; }
    void init() override;
    void clear() override;

    // The dragon of the tab "_index", or else that row as a reply has left it.
    void bind(const Value& data, bool whole);
    void list_bind(int index);
    const String& shownDragon() const { return m_did; }
    void showGains(const std::vector<String>& texts) const;

private:
    void addTabs();
    void tabsCreated(Event&);
    void tabTapped(Event&);
    void tell(const char* action);
    void addFigure();
    void addSkill(const String& jobIcon);
    void addSlots();
    void paid(const Value&);
    void showLevelUp(const Value&);

    int _pre = 0; // The tab that shows.
    std::vector<Selfbtn> m_tabs;
    String m_did;
    Ref<Container> m_dragon; // All that changes with the tab, but for the list.
    BusListeners m_listeners;
};
