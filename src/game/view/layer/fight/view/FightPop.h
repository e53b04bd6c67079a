#pragma once

#include "platform/display/Container.h"
#include "platform/display/Scheduler.h"

class PanelFight;
class WarriorViewer;

// What lies over the battlefield: the dim layer, the pause menu, the result of a local battle and, in test
// builds, the developers' views.
class FightPop final : public Object {
public:
    explicit FightPop(PanelFight& screen);
    ~FightPop() override;

    // FightPop.cpp. Without a close function touches pass through the dim layer; without a mode it is black.
    void addBlack(const Callback<void()>& closeFun = {}, const String& mode = {}, double alpha = 0.7);
    void allowBlackFun() { m_allowBlackFun = true; }
    void onTouch(Event& event);
    void clearBlack(double time = 0.5);

    void pause(); // Resumes a paused battle.
    void closePause();
    void clearPause(double time = 0.5); // Without resuming.
    void showSetting();

    void addCombatSign(int winner);
    void popSign(const String& imageName, int x, int y, double time = 1.2);
    void sign1(int x, int y) { popSign("ui_bg_iswin_0000", x, y); }
    void sign2(int x, int y) { popSign("ui_bg_iswin_0001", x, y); }
    void sign3(int x, int y) { popSign("ui_bg_timeout0000", x, y); }
    void clear();

    // For developers: FightPopDeveloper.cpp. The first two close what they opened.
    void showCombat();
    void showWarrior();
    void showLogDamageAndMap();
    WarriorViewer& viewer() const { return *m_viewer; }

private:
    static bool canPause();
    void showPause();
    void newShow();
    void clearShow();
    bool toggleView(void (FightPop::*toggle)());
    void addDamageLog();
    void addMapChooser();
    void chooseMap(const String& id);

    PanelFight& m_screen;
    Ref<Container> m_black;
    Callback<void()> m_blackFun;
    bool m_allowBlackFun = false;
    Ref<Container> m_showSpr;
    const Ref<WarriorViewer> m_viewer;
};
