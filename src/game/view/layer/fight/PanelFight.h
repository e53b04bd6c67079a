#pragma once

#include "game/base/PanelBase.h"
#include "game/view/layer/fight/view/BaseSprite.h"
#include "platform/skeleton/SkeletonClock.h"

class CommandFight;
class FightDrag;
class FightLine;
class FightLineFg;
class FightPop;
class FightUi;
class MapSprite;
class SkeletonSprite;

// The battle screen and the keeper of battle time. It holds the layers and one clipped strip for each line;
// the controller drives it.
class PanelFight : public PanelBase {
public:
    // The layers of a line, from the bottom.
    struct LineLayers {
        Ref<MapSprite> bg;
        Ref<BaseSprite> rear, warriors, front;
        Ref<MapSprite> fg;
    };
    struct LineStrip {
        Ref<Container> camera; // Holds the layers; panned and zoomed.
        Ref<Container> strip; // Holds the camera, clipped.
        Ref<ClipRect> rect;
    };
    struct MapReference {
        String id;
        bool fx = false; // Mirrored.
    };

    static constexpr double kUnlocked = -1;

    static inline PanelFight* instance = nullptr; // Null while there is no battle.
    static inline std::vector<double> FPS_LIST { 0.4, 0.7, 1.3, 2, 5 }; // The speed steps; never empty.
    static inline double DEFAULT_FPS = 1.3;
    static inline int fpsLv = 0; // Index into FPS_LIST.
    static inline double lockFps = 1; // A forced speed, or kUnlocked.
    static inline bool isPlay = true; // False pauses it.
    static inline bool isStart = false; // From the start of a wave's fighting until it is cleared.

    PanelFight();
    ~PanelFight() override;

    // Battle time. Scheduler and clock run with the battle's speed, and stand while it is paused.
    static double fps();
    static bool isFastest();
    static bool isFast(); // Nothing in the game asks.
    static Scheduler& scheduler();
    static SkeletonClock& clock();
    // One without length shows its end at once.
    static void addTween(const Ref<Tween>& tween);
    static void addTween(Object& target, double seconds, Tween::Goals goals, TweenOptions options = {});
    static void delayCall(const Callback<void()>& call, double delay); // Without a delay: at once.

    // Each does nothing outside a wave's fighting.
    static void autoPlay(); // Goes on after a pause; who is frozen by an ultimate or the like stays so.
    static void play(); // Wakes those too. Nothing in the game calls it.
    static void stop();

    static MapReference formatMap(const String& map);

    void init() override;
    void clear() override;
    void startFight();
    void uiFlatten();
    void clearScene();
    void clearUi();
    virtual void settleFight(); // The battle is over: its units and controls go, while the maps stay.

    // Lines. An index must be that of a built strip.
    void initScene(int lines);
    void initBgAndFg();
    bool hasLine(int line) const;
    Container& getLineMain(int line) const;
    Container& getLineMask(int line) const;
    MapSprite& getLineBg(int line) const;
    MapSprite& getLineFg(int line) const;
    BaseSprite& getLineWarrior(int line) const;
    BaseSprite& getLineBullet(int line, bool behind) const;
    BaseSprite& getLineEffectParent(int line, int behind) const; // 2 rear, -1 front, else among the units.
    Value getLineEffectObj(int line, const Value& record, double depth = 0) const; // Completes the record.
    void clearWarriorSpr();

    // The curtain between waves, and their titles
    void switchNew();
    void switchStop();
    void switchIn();
    void switchOut();
    void switchDelete();
    void startActionScene();

    Ref<BaseSprite> mapStage; // Holds the six layers, which follow from the bottom.
    Ref<BaseSprite> mainSpr, effectSpr, infoSpr, dragSpr, uiSpr, popSpr;
    std::vector<LineLayers> lineMainList;
    std::vector<LineStrip> lineMaskList;
    Ref<FightLine> fightLine;
    Ref<FightLineFg> fightLineFg;
    Ref<FightUi> fightUi;
    Ref<FightPop> fightPop;
    Ref<FightDrag> fightDrag;
    Ref<SkeletonSprite> switchSkeleton;

private:
    static bool canTurn();
    const LineLayers& layersOf(int line) const;
    void onFrame(Event& event);
    void addStrip(int line, int lines);
    void loadMap(int line);
    void showSwitch(const String& animation, double alpha);

    Ref<CommandFight> m_fight;
};
