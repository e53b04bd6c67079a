/*
 * Declares a tabbed panel with a stone counter and a mascot figure. The public calls play mascot
 * actions or show and hide single parts, so outside code can drive them while a tab is open. The
 * private handlers come in two kinds: some take display events, others take a Value payload. A
 * single m_tab reference stands for the tab on show.
 */
#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

class ItemAvatar;

// The artifact hall: five tabs, the count of the summon stones, and a mascot that reacts to what happens.
class PanelGodFunc final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_TWO; }
    void init() override;
    void clear() override;

    void playMc(const String& action);
    void playMc1() { }
    void playMc2();
    void playGetMc(const String& gid); // The reveal of a summoned artifact.
    void resetAvt() { playMc("stand"); }
    void resetAvtPos(double x, double y);
    void showAvt(bool isShown) { m_mascot->setVisible(isShown); }
    void showStone(bool isShown) { m_stoneLine->setVisible(isShown); }
    void showLine(bool isShown);
    void resetStoneTxtNum();
    void unlockTab(); // Its button answers again.

private:
    void addBackground();
    void addStoneLine();
    void addMascot();
    void mascotTapped();

    void tabsReady(Event&);
    void tabChosen(Event&);
    void showTab(int index);
    Ref<Component> makeTab(int index);
    void showTabsEnabled(bool isEnabled);
    void showDot(const char* name, int tab, bool isOn);
    void revealEnded(const String& artifactName);

    void changeTab(const Value& data);
    // The payload is ignored: whatever it holds, this handler enables the tabs and never disables
    // them.
    void enableTabs(const Value&) { showTabsEnabled(true); }
    void showBagDot(const Value& data);
    void showQuestDot(const Value&);
    void updateStones(const Value& data);

    BusListeners m_listeners;
    Ref<Container> m_glow, m_content, m_stoneLine, m_counter, m_link, m_mascot;
    Ref<Node> m_stonePlate;
    Ref<ItemAvatar> m_figure;
    Ref<Component> m_tab;
};
