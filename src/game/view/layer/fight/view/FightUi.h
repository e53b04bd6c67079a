#pragma once

#include "platform/display/Container.h"

#include <limits>

class C_TextField;
class PanelFight;
class SceneSprite;

// The head-up display of a battle: title, countdown, bag, wave bar, and the buttons for pause, auto-fight and
// dragons. In test mode the developers' buttons too.
class FightUi final : public Object {
public:
    // Of newMap
    static constexpr int kTutorialBattle = std::numeric_limits<int32_t>::max();
    static constexpr int kLastRequest = std::numeric_limits<int32_t>::min(); // See CommandFight::lastData.

    explicit FightUi(PanelFight& screen);
    ~FightUi() override;

    // Controls: FightUi.cpp
    void init();
    void clear();
    static int getAutoType();
    void autoFight();
    void showAuto();
    void refreshDragonButton(const Value& value); // -1 removes it, a count leaves its place empty; or an id.
    void dragonSkill(const String& id);
    void refreshCountdown(int seconds);
    void refreshBag();
    void addWarriorIcon();
    void nextScene();
    void finishScene();
    void forwardScene();
    void showBtns(bool isShow);

    // Leaving and starting again
    void quit_Click();
    static bool checkFightGuide(); // True when it has left the first battle of the tutorial.
    void rePlay();
    void reFight();
    void newMap(int type = 0, int num = 0);
    void startCombat(const Value& data);

    // For developers: FightUiDeveloper.cpp
    void addButtons();
    void refreshRate(double x = 0, double y = 0);
    void onRate(Event& event);
    void showTest(Event& event);
    void end1_Click();
    void end2_Click();
    void end3_Click();
    void win_Click();
    void allDragon();
    void fightMode();
    void newMap1v1() { newMap(0, 1); }
    void newMap2v2() { newMap(0, 2); }
    void newMap3v3() { newMap(0, 3); } // A relay of six a side.
    void newMap5v5() { newMap(0, 5); }
    void newMap2() { newMap(2); } // On parallel lines.
    void newMap3() { newMap(3); }
    void newMapScene() { newMap(-2); } // Three waves.
    void newMapTest() { newMap(kTutorialBattle); }
    void strong1();
    void strong2();
    void hide1();
    void hide2();
    void injured1();
    void injured2();
    void cure1();
    void cure2();

    Ref<Container> flattenSpr; // What never changes in a battle.
    Ref<Container> buttonSpr;
    Ref<Container> autoSpr;
    int bagNum = 0;

private:
    struct Command;

    static bool refuseDefeat();
    void addAutoButton();
    void addPauseButton();
    void addBag();
    void addNameBg();
    void addCountdown();
    void addRow(Point place, std::initializer_list<Command> commands, double width);
    void showCombat();
    void showWarrior();
    void addTeamButtons();

    PanelFight& m_screen;
    Ref<Node> m_autoOn;
    Ref<C_TextField> m_roundTF, m_bagTF;
    Ref<SceneSprite> m_sceneSpr;
    Ref<Container> m_dragonSpr;
    Ref<Container> m_rateSpr;
};
