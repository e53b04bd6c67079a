#pragma once

#include "game/base/Component.h"
#include "game/view/layer/fight/FightNumbers.h"

#include <array>
#include <set>
#include <vector>

class Bullet;
class FightActionManager;
class FightData;
class Guide;
class PanelFight;
class Warrior;

using WarriorList = std::vector<Ref<Warrior>>;

// Runs one battle: builds its waves, turns frames into ticks, and hands over the result. Everything that
// decides the battle happens in ticks; touches only leave requests. One source file for each topic.
// Team 1 is the player's side, team 2 the enemy.
class CommandFight final : public CommandBase {
public:
    static constexpr int kAll = -1; // Both teams, every line, any state.
    static constexpr int kNotDead = 0, kLiving = 1; // States; a unit at 0 hit points has yet to die.
    static constexpr int kManual = 0, kAutoFight = 1, kWatched = 2; // Of autoMode.
    static constexpr int kTimeOut = 3; // Of winner.
    static constexpr int kFighting = 0, kWaiting = 1, kWalkingOn = 2; // Of sceneType.
    static constexpr int kTestPVP = -5; // Beside the modes of ModelPVE.
    static constexpr int kRageOpening = kNoValue, kRageClosing = -1; // Of rageMS, beside kHeld.

    CommandFight(Component& view, Ref<ServerBase> server);
    ~CommandFight() override;

    // These outlive a battle.
    static inline CommandFight* instance = nullptr; // From the set-up of a battle until its screen goes.
    static inline int fightType = 0;
    static inline int autoMode = kManual;
    static inline int line = 1; // How many there are.
    static inline bool testPVP = false; // Test battles run as arena battles.
    static inline bool useUserSwapCD = true; // Each hero has a swap cool-down, or the side shares one.
    static inline std::set<String> guideDones; // Offered in this battle: group and unit id.
    static inline Value lastData; // Of the last "startfight".

    static bool isPVE();
    static bool isPVP();
    static bool canDrop();
    static bool canDragon();
    static bool showIcon();

    int initSeed = 0;
    int warriorKeyNum = 0; // The next unit's key.
    int loadNum = 0;
    bool isClear = false;
    bool isFight = false; // Ticks run.

    int currentScene = 0; // The wave.
    int sceneType = kFighting;
    int winner = 0; // A team, or kTimeOut.
    int sceneMS = 0; // Time left, for all waves together.
    std::vector<double> lineFocusRate; // Each line's share of the screen.
    std::vector<int> lineWinnerList; // 0 contested, a team that has it to itself, -1 empty.
    bool waitCamera = false; // The camera is to move on the next frame.
    bool returnAction = false; // Stops the tick that is under way.

    int extraMS = 0; // Battle time not yet spent on ticks.
    int frameNum = 0, actionNum = 0; // Frames and ticks of this wave.

    // All are empty before the first wave and after the end.
    WarriorList init1List, init2List; // As built; without the extra hero.
    WarriorList team1List, team2List; // On the field, the dead too.
    WarriorList bench1List, bench2List;
    Ref<Warrior> extraAvatar; // Once it has joined.
    int extraAvatarMS = -1; // Until then; -1 when none is due.
    WarriorList swapWarriorList; // The two that the player wants swapped.
    Ref<Warrior> deadWarrior; // The last one.
    Ref<Warrior> rageWarrior;
    std::vector<Ref<Bullet>> bulletList;

    WarriorList superList, superReadyList; // Ultimates that run, and that wait.
    int superNum = 0; // Ticks that they still freeze the others.
    WarriorList dragonList, dragonReadyList;
    int dragonNum = 0;
    std::vector<String> dragonIdList, dragonIdExtraList; // Not offered yet: the player's, the stage's.
    std::vector<String> dragonIdInitList;
    std::array<int, 3> mpList {}; // The first counts toward the next dragon; -1 while nothing counts.

    int swapTeam = 0; // Of the last swap.
    int swapMS = 0; // Its freeze.
    int swapCDMS = 0; // The shared cool-down.
    int rageMS = 0; // Time left of the rage game, or its state. Cut-scenes hold the battle with it too.
    int rageDamage = 0;

    std::vector<int> sceneDropList; // Loot boxes by wave.

    bool canGuide = false;
    Ref<Guide> guide; // Timed steps of this wave,
    Ref<Guide> guideScene; // and those for its end.
    // Until a tutorial may point at them:
    Ref<Warrior> newReserve; // The last that became ready,
    Ref<Warrior> heroInDanger; // the last whom his ultimate could save,
    String newDragon; // and the last that was offered.

    bool isSceneEnd() const { return winner != 0 || sceneType > kFighting; }
    bool takesTouches() const; // What the player touches now counts.
    bool canTouchDrag() const; // And no tutorial keeps him from it.
    bool hasUnits() const { return m_hasUnits; } // The unit lists stand.
    PanelFight& panel() const; // The screen outlives the battle.

    // Set-up, loading and start: CommandFight.cpp
    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void clear() override;
    void clearFight();
    FightData* fightData() const; // Null after the end.
    int scene() const; // How many waves there are.
    String getName() const;
    String getMap(int lineIndex = 0) const;
    int getStar() const; // That the player holds already.
    void initMap();
    void initScene();
    void initUi();
    void loadRes();
    bool checkLoad();
    void loadComplete();
    void readyFight();
    void startFight();
    void startAction();
    void endAction();
    void readySceneDrop();
    void readyWarriorDrop();
    void addBullet(const Ref<Bullet>& bullet); // Between waves it is cleared instead.
    void removeBullet(Bullet& bullet);

    // Tutorials: CommandFightGuide.cpp. The key is the id of the unit concerned.
    String getGuidePrefix() const;
    bool canFightGuide(const String& group, const String& key = {}) const;
    bool startFightGuide(const String& group, const String& key = {});
    void finishFightGuide(const String& group, const String& key = {});
    bool sceneWinGuide();

    // The tick: CommandFightTick.cpp
    void checkAction(Event& event);
    Callback<void()> onTick; // After each tick, for whoever records a battle.

    // Lines: CommandFightLines.cpp
    void checkLine(int lineIndex, double time = 0);
    int checkReline(int team, int lineIndex) const; // Another line that the team holds, or kNoValue.
    double getLineFocusRate(int team = kAll, int lineIndex = kAll) const;
    std::array<double, 2> getStartXEndX(int lineIndex, bool isInit = false) const;
    int getLimitX(int team, int lineIndex) const; // The team's front edge.
    int getFinalX(int team, int lineIndex, int x, int radii) const;
    void autoPos(int lineIndex);
    int getIndexInLineWarrior(int lineIndex, double depth) const; // From the top.
    void sortTeam(int team = kAll);
    static int sortOnRange(const Ref<Warrior>& a, const Ref<Warrior>& b);

    // Waves, end and result: CommandFightEnd.cpp
    bool checkEnd();
    void waitScene();
    void forwardScene();
    void checkSceneWin();
    void nextScene();
    void endFight();
    void endFightCamera();
    int getEndStar() const;
    void replay();
    void closeFight(int outcome = -1); // -1: the winner. The units are gone when it returns.
    static void exit();

    // Bench and extra hero: CommandFightBench.cpp
    void addSwapWarrior(Warrior& w1, Warrior& w2);
    bool swapBenchWarrior();
    bool turnBenchWarrior(Warrior* fighter, Warrior* benchUnit); // One of the two is null.
    bool addBenchWarrior(int team, int lineIndex);
    void refreshSwapCD();
    void initExtraAvatar();
    void checkExtraAvatar();
    void addExtraAvatar();
    void refreshDragTargets(int team, bool isShow);
    void clearDragTargets();

    // Ultimates and dragons: CommandFightSuper.cpp
    void readySuper(Warrior& unit);
    void stopSuper();
    void clearSuper();
    void readyDragon(const String& id);
    void checkDragon(bool isExtra = false);
    void clearDragon();

    // The rage game: CommandFightRage.cpp
    void readyRage(Warrior& unit);
    void injuredRageWarrior(double angle);
    void removeRage();
    void clearRage();

    // Lists, and what goes for everybody: CommandFightLists.cpp. Lists are copies, in the order own
    // fighters, enemy fighters, own bench, enemy bench.
    WarriorList getTeamList(int team = kAll, bool withBench = false) const;
    WarriorList getBenchList(int team = kAll) const;
    WarriorList getInitTeamList(int team = kAll) const;
    WarriorList getLineList(int team = kAll, int lineIndex = kAll, int state = kAll, bool withBench = false,
        bool withExtra = true) const;
    int getTeamAliveNum(int team = kAll, bool withBench = true) const;
    static Warrior* getWarrior(const String& id, const WarriorList& list); // An empty id fits all.
    bool checkBench(int team, int lineIndex);
    void askPassiveBuffs(Warrior& unit);
    void setGod(bool isShow);
    void playMusic(bool isReset = false);
    void allPlay();
    void allStop();
    void allTurn(bool isPlay = true);
    void allLineTo(NodeAction action);
    void stopKill();
    void liftFigure(Warrior& unit); // Above the dim layer, at the same place of the screen.
    void clearWarriorFgBg();
    void clearWarriorList();
    void clearBulletList();
    void clearModel();

    // For developers
    void strongTeam(int team);
    void hideTeam(int team);
    void injuredTeam(int team);
    void attachTeam(int team);
    void cureTeam(int team);

private:
    enum class TickEnd { GoOn, EndFrame };
    using Step = void (CommandFight::*)();

    void later(double seconds, Step step); // In battle time.
    void later(double seconds, Warrior& unit, void (CommandFight::*step)(Warrior&));
    void later(double seconds, Warrior& unit, Warrior& other, void (CommandFight::*step)(Warrior&, Warrior&));

    void initDragons();
    Ref<Warrior> buildWarrior(const Value& record);
    void buildTeam(int team);
    void buildFirstWave();
    void pollLoad(Event& event);

    void initSceneGuide();
    void holdGuideForSceneEnd(const String& group, const String& key, bool isFront);
    bool checkTapGuides();
    bool checkHelp();
    bool checkTimedGuide();

    TickEnd tick();
    TickEnd countRage();
    void countSwapFreeze();
    void countSwapCooldowns();
    void startStrikes();
    bool countClock();
    void landHits();
    void act();
    bool mayMove(const Bullet& bullet) const;
    void moveBullets();
    void restBench(int team);
    TickEnd checkOwnSupers();
    void checkEnemySupers();
    void countAutoSuper(Warrior& unit);
    void followWithCamera();
    void followWithSprites();

    void sortLineByDepth(int lineIndex, const WarriorList& units);
    void endStrikes();
    void frameLastKill();
    void settleUnits();
    Value resultRecord(int outcome) const;

    void finishSwap(Warrior& unit);
    void popSwapWarriorWord(Warrior& unit);
    void glowTurn(Warrior& fighter, Warrior& partner);
    void exchangeTurn(Warrior& fighter, Warrior& partner);

    void addSuper(Warrior& unit);
    void addDragon(Warrior& dragon);
    void resetDragonMp();

    void checkRage();
    void sendOrbs(Point from);
    void startRage();
    void burstRage(double fps);
    void clearBlackRage();

    PanelFight* m_panel;
    Ref<FightActionManager> m_cutScenes;
    bool m_hasUnits = false;
    bool m_takesBullets = false;
    bool m_isRageOpen = false; // The rage game shows, and has not begun to close.
};
